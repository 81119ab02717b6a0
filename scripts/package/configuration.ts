/** What the packer is told. Names come from the hub's own settings: it looks for itself where they lead. */
import path from 'node:path'

import project from '../../package.json' with { type: 'json' }
import { buildSettings } from '../../shared/build-settings.ts'

const root = path.join(import.meta.dirname, '../..')
export const packagingDir = path.join(root, 'packaging')

const { APP_ID, APP_VERSION, ICON_URL, PRODUCT_NAME, REDIRECT_URI, SELF_UPDATE_URL } = buildSettings.vars

export type PackagePlatform = 'win32' | 'darwin' | 'linux'

/** Stands at the top of the archive. Whatever the hub imports is in its files already, so it names no packages. */
export const archivePackage = {
  name: project.name,
  productName: PRODUCT_NAME,
  version: APP_VERSION,
  description: project.description,
  author: 'Kelvo',
  type: project.type,
  main: project.main,
}

const TARGETS = {
  win32: { win: { target: [{ target: 'squirrel', arch: 'x64' }] } },
  darwin: {
    mac: {
      // The system's updater installs from the zip, and the feed must list both.
      target: ['dmg', 'zip'].map((target) => ({ target, arch: 'universal' })),
      category: 'public.app-category.developer-tools',
      // These are the same for both processors, which the packer else takes for a mistake.
      x64ArchFiles: 'Contents/Resources/libs/**',
      // The hub asks for "latest-mac.yml", whatever its version is called.
      detectUpdateChannel: false,
      publish: SELF_UPDATE_URL ? { provider: 'generic', url: SELF_UPDATE_URL } : null,
    },
  },
  linux: { linux: { target: [{ target: 'dir', arch: 'x64' }], category: 'Development' } },
} satisfies Record<PackagePlatform, object>

export interface PackageOptions {
  platform: PackagePlatform
  /** What was there before is removed. */
  outputDir: string
  /** An unpacked Electron, where its program cannot be downloaded. */
  electronDist?: string
}

export const describePackage = ({ platform, outputDir, electronDist }: PackageOptions) => ({
  appId: 'com.kelvo.hub',
  productName: PRODUCT_NAME,
  // Without blanks, since these names become addresses.
  artifactName: '${name}-${version}.${ext}',
  electronVersion: project.devDependencies.electron,
  ...(electronDist && { electronDist: path.resolve(electronDist) }),
  directories: { output: outputDir, buildResources: path.join(packagingDir, 'icons') },
  extraResources: [{ from: path.join(root, 'libs'), to: 'libs', filter: ['**/*', '!docs-kelvo/guides'] }],
  protocols: [{ name: PRODUCT_NAME, schemes: [new URL(REDIRECT_URI!).protocol.replace(':', '')] }],
  npmRebuild: false,
  // Else any program could run its own code in the hub's name, with the rights that the member gave the hub.
  electronFuses: {
    runAsNode: false,
    enableNodeOptionsEnvironmentVariable: false,
    enableNodeCliInspectArguments: false,
    onlyLoadAppFromAsar: true,
  },
  ...TARGETS[platform],
  squirrelWindows: {
    name: APP_ID,
    iconUrl: ICON_URL,
    // The packer would download the same tools again.
    customSquirrelVendorDir: path.join(packagingDir, 'node_modules/electron-winstaller/vendor'),
  },
})
