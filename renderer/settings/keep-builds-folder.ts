import { downloadInstallationDirectoriesProxy } from '../foundation/proxies/proxies.ts'

const { setDefaultDirectory, syncDirectory } = downloadInstallationDirectoriesProxy

/** New builds go there when the member says nothing else. Rejects when that could not be kept for the next start. */
export async function keepBuildsFolder(path: string): Promise<void> {
  await setDefaultDirectory({ path })
  const { error } = await syncDirectory()
  if (error) throw error
}
