/** The folders into which the member installs builds, and the space on their disks. */
import { endpoint } from '../bridge/channels.ts'
import type { Endpoint } from '../bridge/channels.ts'
import { anything, boolean, dictionary, nothing, number, record, text, trusted } from '../core/codec.ts'
import type { Codec, TypeOf } from '../core/codec.ts'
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

/** By `diskPath`. */
export const AllDiskUsageCodec = dictionary(DiskUsageCodec)
export type AllDiskUsage = TypeOf<typeof AllDiskUsageCodec>

export interface AddedDirectory {
  list: Directory[]
  newDirectoryPath: string
}

const operation = <Argument, Reply>(
  name: string,
  argument: Codec<Argument>,
  reply: Codec<Reply>,
): Endpoint<Argument, Reply> =>
  endpoint(`/module/downloadInstallationDirectories/bridge/${name}`, argument, reply)

export const DownloadInstallationDirectoriesChannels = {
  getDirectoryList: operation('getDirectoryList', anything, DirectoryArrayCodec),
  getDefaultDirectoryId: operation('getDefaultDirectoryId', anything, text),
  getDefaultDirectory: operation('getDefaultDirectory', anything, text),
  getDiskUsage: operation('getDiskUsage', text, DiskUsageCodec),
  getAllDiskUsage: operation('getAllDiskUsage', anything, AllDiskUsageCodec),
  addNewDirectory: operation('addNewDirectory', text, trusted<Result<string, AddedDirectory>>()),
  /** Changes to the list stay in memory until this call. */
  syncDirectory: operation(
    'syncDirectory',
    anything,
    trusted<{ value: null; error: DMSyncErrorRecord | null }>(),
  ),
  /** Drops the changes that were not saved. */
  loadFromStorage: operation('loadFromStorage', anything, nothing),
  removeDirectory: operation('removeDirectory', DirectoryArrayCodec, DirectoryArrayCodec),
  setDefaultDirectory: operation('setDefaultDirectory', DirectoryCodec, DirectoryArrayCodec),
  checkFolderExistence: operation('checkFolderExistence', text, boolean),
}
