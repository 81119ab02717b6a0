/** The folder in which the maker's tool caches what it downloads. */
import type { DownloaderPaths } from '../../build-downloader/stores/stores.ts'
import path from 'node:path'

import { optional, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'

const DB_DIRECTORY_LOCALCACHE_FILENAME = 'dbLocalCacheDirectory.json'

export const DirectoryLocalCacheCodec = record(
  {
    path: text,
    /** The previous folder, only while the cache is being moved. */
    movedFrom: optional(text),
  },
  'DirectoryLocalCache',
)
export type DirectoryLocalCache = TypeOf<typeof DirectoryLocalCacheCodec>

export interface LocalCacheDirPaths {
  getDefaultLocalCacheGameInstallationDir(): string
  getDownloadManagerDataDir(): string
  /** The file with the member's choice of the folder. */
  resolveDirectoryLocalCachePath(): string
}

export const LocalCacheDirPathsHelper = {
  make(
    dataDirs: { getUserDataStorageDir(): string },
    { getDownloadManagerDataDir }: Pick<DownloaderPaths, 'getDownloadManagerDataDir'>,
  ): LocalCacheDirPaths {
    return {
      getDefaultLocalCacheGameInstallationDir: () =>
        path.resolve(dataDirs.getUserDataStorageDir(), 'local-cache'),
      getDownloadManagerDataDir,
      resolveDirectoryLocalCachePath: () =>
        path.join(getDownloadManagerDataDir(), DB_DIRECTORY_LOCALCACHE_FILENAME),
    }
  },
}

export const loadLocalCacheDirectory = (paths: LocalCacheDirPaths) =>
  loadImpl(paths.resolveDirectoryLocalCachePath(), DirectoryLocalCacheCodec)

export const syncLocalCacheDirectory = (paths: LocalCacheDirPaths, folder: DirectoryLocalCache) =>
  syncImpl(paths.resolveDirectoryLocalCachePath(), folder)
