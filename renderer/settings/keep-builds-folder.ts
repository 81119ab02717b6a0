import { downloadInstallationDirectoriesProxy } from '../foundation/proxies/proxies.ts'

const { setDefaultDirectory, syncDirectory } = downloadInstallationDirectoriesProxy

/** Sets the default folder for new builds. Rejects if it could not be saved for the next start. */
export async function keepBuildsFolder(path: string): Promise<void> {
  await setDefaultDirectory({ path })
  const { error } = await syncDirectory()
  if (error) throw error
}
