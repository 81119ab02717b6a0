import { writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, test } from 'vitest'

import { isLeft } from '../../../shared/core/result.ts'
import { concat, generated, inserted, slice } from '../../../studio/content/content.ts'
import type { SampleBuild } from '../../../studio/studio.ts'
import { makeLineReader } from '../../processes/output.ts'
import { runProgram } from '../../processes/run.ts'
import { makeInstallFixture } from './testing/install-fixture.ts'
import type { InstallFixture } from './testing/install-fixture.ts'
import type { KilledInstall } from './testing/killed-install.ts'

const MB = 2 ** 20
const program = path.join(import.meta.dirname, 'testing/killed-install.ts')

/** Pseudo-random numbers from 0 to 1, always the same for the same seed. */
function makeRandom(seed: number) {
  let state = seed
  return () => {
    state = (state * 48_271) % 0x7fffffff
    return state / 0x7fffffff
  }
}

/** Kills the program after it has written `lines` lines. Returns its last line, or its errors. */
async function runUntil(lines: number, request: KilledInstall): Promise<string> {
  let seen = 0
  let last = ''
  const reader = makeLineReader((line) => {
    seen += 1
    last = line
    if (seen >= lines && !isLeft(started)) void started.right.kill('SIGKILL')
  })
  let errors = ''
  const started = await runProgram(process.execPath, [program, JSON.stringify(request)], {
    onOutput: reader.read,
    onError: (piece) => (errors += piece),
  })
  if (isLeft(started)) throw new Error(started.left.message)
  await started.right.ended
  return errors.includes('Error') ? errors : last
}

async function installWithKills(host: InstallFixture, build: SampleBuild, random: () => number) {
  const { studio, control } = host
  const mode = build.row.build_name === 'update' ? 'LOCALDIFFCACHE' : 'CLEANINSTALL'
  const request = {
    control,
    namespace: studio.world.namespace,
    apiParam: studio.apiParam(),
    session: studio.signIn(),
    manifest: await host.manifestOf(build),
    mode,
  } as const
  for (let kills = 4; kills > 0; kills--) {
    const lines = 1 + Math.floor(random() * 45)
    const end = await runUntil(lines, { ...request, isRecordOld: random() < 0.5 })
    if (end === 'finished') return end
  }
  return runUntil(Infinity, { ...request, isRecordOld: false })
}

// With the last seed, a dropped file was once not removed.
test.each([1, 2, 4_374_973])(
  'an install and an update end well although they are killed at random moments (seed %i)',
  async (seed) => {
    const random = makeRandom(seed)
    const host = await makeInstallFixture()
    try {
      const game = host.studio.world.game('Comet')
      const old = generated(`old ${seed}`, 3 * MB + 7)
      const first = game.build({
        files: { 'a.pak': old, 'b/c.pak': 2 * MB, 'b/d.txt': 'text', 'gone.pak': MB },
      })
      expect(await installWithKills(host, first, random)).toBe('finished')
      expect(await host.differences(first)).toEqual([])
      await writeFile(host.pathOf('b/my.save'), 'mine')

      const files = {
        'a.pak': inserted(old, { at: MB, bytes: 5 }),
        'b/c.pak': concat(slice(first.files['b/c.pak']!, 0, MB), generated('new', MB)),
        'b/d.txt': 'other text',
        'new.pak': concat(slice(old, MB), old),
      }
      const second = game.build({ name: 'update', files })
      expect(await installWithKills(host, second, random)).toBe('finished')
      expect(await host.differences(second)).toEqual([])
      expect(await host.filesOnDisk()).toEqual(['a.pak', 'b/c.pak', 'b/d.txt', 'b/my.save', 'new.pak'])
    } finally {
      await host.close()
    }
  },
)
