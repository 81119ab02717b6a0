/**
 * The packer's configuration. Names and addresses come from the hub's own settings, because the hub uses the same
 * ones.
 */
import path from 'node:path'

import project from '../../package.json' with { type: 'json' }
import { buildSettings } from '../../shared/build-settings.ts'

const root = path.join(import.meta.dirname, '../..')
export const packagingDir = path.join(root, 'packaging')

const { APP_ID, APP_VERSION, ICON_URL, PRODUCT_NAME, REDIRECT_URI, SELF_UPDATE_URL } = buildSettings.vars

export type PackagePlatform = 'win32' | 'darwin' | 'linux'

/** The package.json in the archive. It lists no dependencies, because the hub's files are already bundled. */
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
      // The system's updater installs the zip, but the feed must list both.
      target: ['dmg', 'zip'].map((target) => ({ target, arch: 'universal' })),
      category: 'public.app-category.developer-tools',
      // The packer expects different files for each processor, and would report these equal ones as a mistake.
      x64ArchFiles: 'Contents/Resources/libs/**',
      // The hub always requests "latest-mac.yml", even for a beta version.
      detectUpdateChannel: false,
      publish: SELF_UPDATE_URL ? { provider: 'generic', url: SELF_UPDATE_URL } : null,
    },
  },
  linux: { linux: { target: [{ target: 'dir', arch: 'x64' }], category: 'Development' } },
} satisfies Record<PackagePlatform, object>

export interface PackageOptions {
  platform: PackagePlatform
  /** Existing content is removed. */
  outputDir: string
  /** An unpacked Electron, if its program cannot be downloaded. */
  electronDist?: string
}

export const describePackage = ({ platform, outputDir, electronDist }: PackageOptions) => ({
  appId: 'com.kelvo.hub',
  productName: PRODUCT_NAME,
  // Without spaces, because these names become part of URLs.
  artifactName: '${name}-${version}.${ext}',
  electronVersion: project.devDependencies.electron,
  ...(electronDist && { electronDist: path.resolve(electronDist) }),
  directories: { output: outputDir, buildResources: path.join(packagingDir, 'icons') },
  extraResources: [{ from: path.join(root, 'libs'), to: 'libs', filter: ['**/*', '!docs-kelvo/guides'] }],
  protocols: [{ name: PRODUCT_NAME, schemes: [new URL(REDIRECT_URI!).protocol.replace(':', '')] }],
  npmRebuild: false,
  // Otherwise any program could run its own code as the hub, with the permissions that the member has given to the
  // hub.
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
    // Otherwise the packer would download these tools again.
    customSquirrelVendorDir: path.join(packagingDir, 'node_modules/electron-winstaller/vendor'),
  },
})
