/** The page that lists all installed builds. */
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { expect, test } from 'vitest'

import { sessionManager } from '../../main/frame/session/session.ts'
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import { startStudio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { PATIENCE_MS } from '../patience.ts'
import { makeFakeTool } from '../tools/nimbrel-cli/place-nimbrel-cli.ts'
import { entry } from './sample-desk.ts'

const platform = { win32: 'windows', darwin: 'macos' }[process.platform as string] ?? 'linux'
const MB = 1024 ** 2
const patience = { timeout: PATIENCE_MS }

/** Starts the download of a track's build, and opens the page. */
async function startDownload(isSmart: boolean) {
  const libs = await mkdtemp(path.join(os.tmpdir(), 'libs-'))
  await makeFakeTool(libs)
  const reports = { track: path.join(libs, 'track'), build: path.join(libs, 'build') }
  const studio = await startStudio()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const build = comet.build({
    name: 'First',
    platform,
    playable: true,
    files: { 'Content/Galaxy.pak': 4 * MB },
    smart: isSmart,
    content: { launchArguments: `--report=${reports.build}` },
  })
  const track = comet.channel('Nightly').subscribe(ada).track('Desktop', build)
  track.row.launch_argument = `--report=${reports.track}`
  const browserHub = await startBrowserHub({ studio: { buildVars: studio.hubVars }, libsDir: libs })
  const { hub, page, folder } = browserHub
  await hub.use(sessionManager).setSession(SessionHelper.intoDestructured(studio.signIn(ada))!)
  const endSlowness = studio.faults.every('GET */storage/*', { bytesPerSecond: 200_000 })

  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click()
  await page.goto(`${PAGE_URL}#/games/${comet.id}/channels/distribution/${track.row.channel_id}`)
  await page.reload()
  await press('Download')
  if (!isSmart) await press('Download anyway')
  await page.getByText('Build size').waitFor()
  await press('Download')
  await page.getByRole('button', { name: isSmart ? 'Play' : 'Pause', exact: true }).waitFor()
  await page.getByRole('link', { name: 'My builds' }).click()
  await page.getByText('Installed date').waitFor()
  return {
    page,
    press,
    reports,
    endSlowness,
    listBuilds: () => readdir(path.join(folder, 'Kelvo Hub/builds')),
    async stop() {
      await browserHub.stop()
      await studio.stop()
      await rm(libs, { recursive: true, force: true })
    },
  }
}

test.runIf(hasBrowser).each([{ isSmart: false }, { isSmart: true }])(
  'a member plays an installed build, renames its folder and uninstalls it (smart build: $isSmart)',
  async ({ isSmart }) => {
    const { page, press, reports, endSlowness, listBuilds, stop } = await startDownload(isSmart)
    const says = (text: string | RegExp) => page.getByText(text).first().waitFor()
    try {
      if (!isSmart) {
        await press('Pause')
        await says('Download Paused')
        endSlowness()
        await press('Resume')
      }
      // On this page a build starts with its own arguments, not with those of a track.
      await press('Play')
      await expect.poll(() => readFile(reports.build, 'utf8').catch(() => ''), patience).not.toBe('')
      expect(await readdir(path.dirname(reports.track))).not.toContain('track')

      await press('Actions')
      await entry(page, 'Rename Folder').click()
      await page.getByRole('textbox').last().fill('Mine')
      await press('Update')
      await says('Folder renamed successfully!')
      expect(await listBuilds()).toEqual(['Mine'])

      await page.getByRole('checkbox', { name: 'First' }).click()
      await press('Uninstall')
      await says('“First”')
      await press('Uninstall')
      await says('Uninstall finished!')
      await says('No builds')
      expect(await listBuilds()).toEqual([])
    } finally {
      await stop()
    }
  },
)
