/** The folders that builds are installed to, and the space on their disks. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { anything, boolean, dictionary, number, oneOf, record, text, trusted } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import { DirectoryArrayCodec, DirectoryCodec } from '../frame/directories.ts'
import type { Directory } from '../frame/directories.ts'
import type { DMSyncErrorRecord } from './store-errors.ts'

export const DiskUsageCodec = record(
  {
    /** The drive letter with a colon on Windows, the mount point on other systems. */
    diskPath: text,
    /** In bytes, like `size`. */
    free: number,
    size: number,
  },
  'DiskUsage',
)
export type DiskUsage = TypeOf<typeof DiskUsageCodec>

/** The state of a build's folder. "out of reach" means that its drive is not connected. */
export const FolderStateCodec = oneOf('there', 'gone', 'out of reach')
export type FolderState = TypeOf<typeof FolderStateCodec>

/** The keys are the `diskPath`s. */
export const AllDiskUsageCodec = dictionary(DiskUsageCodec)
export type AllDiskUsage = TypeOf<typeof AllDiskUsageCodec>

export interface AddedDirectory {
  list: Directory[]
  newDirectoryPath: string
}

export const DownloadInstallationDirectoriesChannels = channelTable(
  '/module/downloadInstallationDirectories',
  {
    getDirectoryList: endpoint(anything, DirectoryArrayCodec),
    getDefaultDirectoryId: endpoint(anything, text),
    getDefaultDirectory: endpoint(anything, text),
    getDiskUsage: endpoint(text, DiskUsageCodec),
    getAllDiskUsage: endpoint(anything, AllDiskUsageCodec),
    addNewDirectory: endpoint(text, trusted<Result<string, AddedDirectory>>()),
    /** Saves the list of folders. Changes are only kept in memory before. */
    syncDirectory: endpoint(anything, trusted<{ value: null; error: DMSyncErrorRecord | null }>()),
    /** Discards unsaved changes. */
    loadFromStorage: endpoint(anything),
    removeDirectory: endpoint(DirectoryArrayCodec, DirectoryArrayCodec),
    setDefaultDirectory: endpoint(DirectoryCodec, DirectoryArrayCodec),
    /** Returns false for a link to a folder. */
    checkFolderExistence: endpoint(text, boolean),
    findFolder: endpoint(text, FolderStateCodec),
  },
)
