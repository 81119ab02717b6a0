/** The folders into which the member installs builds, and the space on their disks. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { anything, boolean, dictionary, number, oneOf, record, text, trusted } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import { DirectoryArrayCodec, DirectoryCodec } from '../frame/directories.ts'
import type { Directory } from '../frame/directories.ts'
import type { DMSyncErrorRecord } from './store-errors.ts'

export const DiskUsageCodec = record(
  {
    /** The drive letter with its colon on Windows, elsewhere the mount point. */
    diskPath: text,
    /** In bytes, like `size`. */
    free: number,
    size: number,
  },
  'DiskUsage',
)
export type DiskUsage = TypeOf<typeof DiskUsageCodec>

/** Of a build's folder. "Out of reach" is what lies on a drive that is not connected. */
export const FolderStateCodec = oneOf('there', 'gone', 'out of reach')
export type FolderState = TypeOf<typeof FolderStateCodec>

/** By `diskPath`. */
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
    /** Changes to the list stay in memory until this call. */
    syncDirectory: endpoint(anything, trusted<{ value: null; error: DMSyncErrorRecord | null }>()),
    /** Drops the changes that were not saved. */
    loadFromStorage: endpoint(anything),
    removeDirectory: endpoint(DirectoryArrayCodec, DirectoryArrayCodec),
    setDefaultDirectory: endpoint(DirectoryCodec, DirectoryArrayCodec),
    /** A link to a folder counts as none. */
    checkFolderExistence: endpoint(text, boolean),
    findFolder: endpoint(text, FolderStateCodec),
  },
)
