/** Builds the hub for members and packs it for one system. */
import { execFile } from 'node:child_process'
import { cp, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { promisify } from 'node:util'

import { archivePackage, describePackage, packagingDir } from './configuration.ts'
import type { PackageOptions } from './configuration.ts'

const root = path.join(import.meta.dirname, '../..')

/** Rejects with the script's whole output, because the packer prints its errors between other lines. */
async function runScript(script: string, args: readonly string[]): Promise<void> {
  const options = {
    cwd: root,
    // Within a test, NODE_ENV would otherwise select React's development build.
    env: { ...process.env, NODE_ENV: 'production' },
    maxBuffer: Infinity,
  }
  await promisify(execFile)(process.execPath, [script, ...args], options).catch(({ stdout, stderr }) => {
    throw new Error(`${path.basename(script)} failed.\n${stdout}${stderr}`)
  })
}

async function buildInto(appDir: string): Promise<void> {
  const vite = path.join(root, 'node_modules/vite/bin/vite.js')
  const build = (config: string, folder: string) => {
    const outDir = path.join(appDir, 'dist', folder)
    return runScript(vite, ['build', `--config=${config}`, `--outDir=${outDir}`, '--emptyOutDir'])
  }
  const builds = [build('vite.config.ts', 'page'), build('vite.main.config.ts', 'main')]
  // Waits for both builds, even if one fails. Otherwise the other one would still write into a folder that is being
  // removed.
  await Promise.allSettled(builds)
  await Promise.all(builds)
  await cp(path.join(root, 'images'), path.join(appDir, 'images'), { recursive: true })
  await writeFile(path.join(appDir, 'package.json'), JSON.stringify(archivePackage))
}

export async function packHub(options: PackageOptions): Promise<void> {
  await rm(options.outputDir, { recursive: true, force: true })
  // The packer also looks for packages in the parent folders. Inside the project, it would include those of the
  // project.
  const folder = await mkdtemp(path.join(tmpdir(), 'hub-package-'))
  try {
    const appDir = path.join(folder, 'app')
    await buildInto(appDir)
    const configuration = path.join(folder, 'configuration.json')
    await writeFile(configuration, JSON.stringify(describePackage(options)))
    const packer = path.join(packagingDir, 'node_modules/electron-builder/out/cli/cli.js')
    const system = { win32: '--win', darwin: '--mac', linux: '--linux' }[options.platform]
    await runScript(packer, [system, '--projectDir', appDir, '--config', configuration, '--publish', 'never'])
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}
