/** Prepares the folders in which the hub keeps its files. */
import path from 'node:path'

import { anything } from '../../../shared/core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../../shared/core/errors.ts'
import type { Feature } from '../hub.ts'
import { MachineLockPathsHelper } from '../machine-lock/machine-lock.ts'
import { DataDirPathsHelper, dataDirPaths, getProgramDataDir } from './data-dir-paths.ts'
import type { DataDirPaths } from './data-dir-paths.ts'
import { ImportProgramDataHelper } from './import-program-data.ts'
import { ensureAndAddWritePrivilege } from './write-checks.ts'

const DataDirUninitializableError = makeSerializableErrorCodec('DataDirPrerequisitesError', noData)
const DataDirInitializationCrashError = makeSerializableErrorCodec(
  'DataDirInitializationCrashError',
  anything,
)

/** The folders that the hub needs to run, including the default folder for builds. */
function listNeededFolders(dirs: DataDirPaths): string[] {
  return [
    dirs.getUserDataStorageDir(),
    dirs.getUserDataBuildDir(),
    dirs.getAppDataDir(),
    path.join(dirs.getAppDataDir(), 'download-manager'),
    MachineLockPathsHelper.make(dirs).getMachineLockDirPath(),
    path.join(dirs.getUserDataStorageDir(), 'selfUpdaterBin'),
  ]
}

export const dataFolders: Feature = {
  name: 'data folders',
  async start({ appVars, machine, provide, userDataDir }) {
    const { clock } = machine
    const dirs = provide(
      dataDirPaths,
      DataDirPathsHelper.make({ productName: appVars.vars.PRODUCT_NAME, userDataDir, ...machine }),
    )
    const machineRoot = getProgramDataDir(machine)
    if (machineRoot) {
      const storageDir = dirs.getUserDataStorageDir()
      await ImportProgramDataHelper.import(dirs.getProgramDataDir(), storageDir, machine.homeDir)
      await ImportProgramDataHelper.updateDbDirectory(
        path.join(dirs.getAppDataDir(), 'download-manager', 'dbdirectory.json'),
        { machineRoot, defaultDir: dirs.getUserDataBuildDir() },
      )
    }
    try {
      const canWrite = await ensureAndAddWritePrivilege(listNeededFolders(dirs), clock)
      return canWrite ? undefined : DataDirUninitializableError.make(null)
    } catch (thrown) {
      return DataDirInitializationCrashError.make(String(thrown))
    }
  },
}
