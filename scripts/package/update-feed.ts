/**
 * Writes the file from which installed hubs on Windows learn about a new version. On macOS the packer writes the feed.
 */
import { hash } from 'node:crypto'
import { copyFile, readdir, readFile, stat, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { buildSettings } from '../../shared/build-settings.ts'
import { rightOrNull } from '../../shared/core/result.ts'
import { LatestManifestBuildConfiguration } from '../../shared/frame/build-configuration.ts'
import type { LatestManifest } from '../../shared/frame/updater/manifest.ts'
import { packagingDir } from './configuration.ts'

const { APP_VERSION, NIMBREL_BUILD_CONFIG_INFO_JSON, NIMBREL_BUILD_CONFIG_INFO_NUMBER } = buildSettings.vars

/**
 * Throws if the installer is empty: under a Wine that runs only 64-bit programs, the packer's tools fail without an
 * error.
 */
async function findInstaller(folder: string): Promise<string> {
  const names = await readdir(folder)
  const sizeOf = async (ending: string) => {
    const name = names.find((each) => each.endsWith(ending))
    return name ? { name, bytes: (await stat(path.join(folder, name))).size } : null
  }
  const [installer, content] = await Promise.all([sizeOf('.exe'), sizeOf('.nupkg')])
  if (installer && content && installer.bytes > content.bytes) return installer.name
  throw new Error('The installer is empty. Pack on Windows, or with a Wine that also runs 32-bit programs.')
}

/** Adds the rest of what must be uploaded to the update address. The folder must already contain the installer. */
export async function writeWindowsFeed(folder: string): Promise<void> {
  const installer = await findInstaller(folder)
  const manifest: LatestManifest = {
    arch: 'x64',
    platform: 'win32',
    fileName: installer,
    version: APP_VERSION!,
    checksum: {
      alg: 'sha512',
      hex: hash('sha512', await readFile(path.join(folder, installer))),
    },
    ...rightOrNull(
      LatestManifestBuildConfiguration.fromRawParam(
        NIMBREL_BUILD_CONFIG_INFO_JSON,
        NIMBREL_BUILD_CONFIG_INFO_NUMBER,
      ),
    ),
  }
  await writeFile(path.join(folder, 'latest.json'), JSON.stringify(manifest, null, 2))
  await copyFile(path.join(packagingDir, 'icons/icon.ico'), path.join(folder, 'icon.ico'))
}
