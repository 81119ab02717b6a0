/** The logs for support about a member's problem, and the member's last activity in the studio. */
import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, test } from 'vitest'

import { memberNamed } from '../../studio/world/world.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { button, openSampleDesk } from './sample-desk.ts'

test.runIf(hasBrowser)(
  'presses and failed requests are logged for support, and the studio records that the member is active',
  async () => {
    const { studio, page, openAs, running } = await openSampleDesk()
    const ada = memberNamed(studio.world, 'Ada Brandt')
    // A log that does not exist yet reads as empty, so the polls below go on until the hub has
    // written it.
    const readLog = (name: string) =>
      readFile(path.join(running.hub.userDataDir, 'log', name), 'utf8').catch(() => '')

    // Set before the page opens, so that already the first request for channels is refused.
    studio.faults.every('GET /channel/namespaces/*/games/*/channels*', { status: 403 })
    await openAs('Ada Brandt', '/games')
    await button(page, 'Comet').click()
    await expect.poll(() => readLog('user-tracker.log')).toContain('Comet')
    await expect.poll(() => readLog('network-error.log')).toContain('403')
    // Comes after the poll for 403, because an empty log would also pass this check.
    expect(await readLog('network-error.log')).not.toContain('"code": 404')
    await expect.poll(() => ada.lastActiveAt).toBeDefined()
  },
)
