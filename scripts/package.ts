import path from 'node:path'
import { parseArgs } from 'node:util'

import type { PackagePlatform } from './package/configuration.ts'
import { drawIcons } from './package/icons.ts'
import { packHub } from './package/pack.ts'
import { installPacker } from './package/packer.ts'
import { writeWindowsFeed } from './package/update-feed.ts'

const usage = `Makes the installer for members, in dist/installation.

  npm run package -- [options]

  --platform NAME     "win32", "darwin" or "linux"; the current system by default
  --electron FOLDER   uses the unpacked Electron in this folder, if its program cannot be downloaded
  --icons             only draws the icons again, after the logo has changed
`

const PLATFORMS: readonly string[] = ['win32', 'darwin', 'linux'] satisfies PackagePlatform[]
const isPackagePlatform = (name: string): name is PackagePlatform => PLATFORMS.includes(name)

const { values: options } = parseArgs({
  options: {
    platform: { type: 'string', default: process.platform },
    electron: { type: 'string' },
    icons: { type: 'boolean' },
    help: { type: 'boolean' },
  },
})

async function makeInstallation(platform: PackagePlatform): Promise<void> {
  await installPacker()
  console.log('Building and packing the hub …')
  const outputDir = path.join(import.meta.dirname, '../dist/installation')
  await packHub({ platform, outputDir, ...(options.electron && { electronDist: options.electron }) })
  if (platform === 'win32') await writeWindowsFeed(path.join(outputDir, 'squirrel-windows'))
  console.log(`The installer is in ${outputDir}`)
}

async function run(): Promise<void> {
  if (options.help) return console.log(usage)
  if (options.icons) return drawIcons()
  if (isPackagePlatform(options.platform)) return makeInstallation(options.platform)
  throw new Error(`There is no installer for "${options.platform}".\n\n${usage}`)
}

await run().catch((error: Error) => {
  console.error(error.message)
  process.exitCode = 1
})
