import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { buildSettings } from '../../../shared/build-settings.ts'
import type { ControlBinding } from '../../../shared/installers/control-binding.ts'
import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { Shell } from '../../../main/shell/shell.ts'
import type { SampleBuild } from '../../../studio/studio.ts'

const FILE = { name: 'a.pak', size: 2000 }
export const keptFiles = { [FILE.name]: FILE.size }

export interface KeptBuild {
  build: Pick<SampleBuild, 'id' | 'row'>
  /** The track for which the build was installed. */
  trackId: string | null
}

/** Puts builds on the machine as if the member had installed them long ago. */
export async function keepBuilds(
  { paths }: Pick<Shell, 'paths'>,
  gameId: string,
  kept: readonly KeptBuild[],
): Promise<void> {
  const userData = path.join(path.dirname(paths.defaultUserData), buildSettings.vars['PRODUCT_NAME']!)
  const appData = path.join(userData, 'app-storage/appdata')
  const controls = kept.map(({ build }, at) => ({
    controlId: `00000000-0000-4000-8000-${String(at).padStart(12, '0')}`,
    appDirectory: path.join(userData, 'builds', build.row.build_name),
  }))

  const placeBuild = async ({ build: { id } }: KeptBuild, at: number) => {
    const { controlId, appDirectory } = controls[at]!
    const progress: ProgressRecord = {
      v: '1-lazy',
      status: 'installed',
      buildId: id,
      appVersion: '1.0',
      obsoleteFiles: {},
      files: { [FILE.name]: { committed: true, isDelta: false, size: FILE.size, blocks: {} } },
    }
    await mkdir(appDirectory, { recursive: true })
    await writeFile(path.join(appDirectory, FILE.name), 'x'.repeat(FILE.size))
    await writeFile(path.join(appDirectory, `${controlId}.progress`), JSON.stringify(progress))
  }
  await Promise.all(kept.map(placeBuild))

  const bindings = kept.map(({ build: { id, row } }, at): ControlBinding => {
    const target = `${row.platform_name}::x64`
    const build = { gameId, gameVersionId: row.game_version_id, buildId: id, target }
    const base = { type: 'buildinfo', buildInfoId: id }
    return { controlId: controls[at]!.controlId, criteria: { ...build, installationDate: 0, base } }
  })
  const references = kept.map(({ build: { id }, trackId }, at): ControlReference => {
    const usage = trackId
      ? ({ type: 'track', trackId } as const)
      : ({ type: 'individual-build', buildId: id } as const)
    const { controlId } = controls[at]!
    return { id: trackId ?? id, referenceUsage: usage, controlId, old: { controlId: null } }
  })
  const map = Object.fromEntries(controls.map((control) => [control.controlId, control]))
  await mkdir(path.join(appData, 'download-manager'), { recursive: true })
  await writeFile(path.join(appData, 'nbctlmp'), JSON.stringify(bindings))
  await writeFile(path.join(appData, 'nbctRef'), JSON.stringify(references))
  await writeFile(path.join(appData, 'download-manager/dbcontrol.json'), JSON.stringify({ map }))
}
