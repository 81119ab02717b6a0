import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { untilSettled } from '../../../test/harness/use-screen.ts'
import type { Figure } from '../../bench.ts'
import { BETWEEN } from './busy-hub.ts'
import type { BusyHub } from './busy-hub.ts'
import { findLeaksOf } from './leaks.ts'

const CHANNEL = 'Coming and going'

/** Installs and removes a build, visits another studio, and signs out and in again. */
export async function comeAndGo(busy: BusyHub): Promise<Figure[]> {
  const { ada, comet, go, makeBuild, open, page, signIn, studio } = busy
  // Otherwise that studio would welcome new members with a tour.
  tenantOf(studio.world, 'lanternworks').status.version = '2024.4.0'
  comet.channel(CHANNEL).subscribe(ada).track('Desktop', makeBuild('Coming'))
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()

  async function installAndRemove(): Promise<void> {
    await go(`/games/{Comet}/channels/distribution/{${CHANNEL}}`)
    await button('Download').click()
    // This question appears at most once a day.
    const anyway = button('Download anyway')
    const size = page.getByText('Build size')
    await anyway.or(size).first().waitFor()
    if (await anyway.isVisible()) await anyway.click()
    await size.waitFor()
    await button('Download').click()
    await button('Play').waitFor()
    await button('Actions').click()
    await page.getByText('Build', { exact: true }).last().hover()
    await page.getByText('Uninstall', { exact: true }).last().click()
    await button('Download').waitFor()
  }

  async function visitStudio(): Promise<void> {
    for (const name of ['lanternworks', 'northlight']) {
      await button(name).click()
      await untilSettled(page, studio)
    }
  }

  async function signOutAndIn(): Promise<void> {
    await button(ada.displayName).click()
    await page.getByText('Log out').last().click()
    await button('Log in').waitFor()
    await signIn(ada.displayName)
    await page.getByRole('navigation').first().waitFor()
    await untilSettled(page, studio)
  }

  await open(BETWEEN)
  return findLeaksOf(busy, 'a build that comes and goes, a visit, a new session leave behind', async () => {
    await installAndRemove()
    await visitStudio()
    await signOutAndIn()
  })
}
