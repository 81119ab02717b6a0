import { expect, test, vi } from 'vitest'

import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { devkits } from './devkits.tsx'

const seesTab = (name: string) =>
  vi.waitFor(() => {
    const [open] = document.querySelectorAll('[role=tab][aria-selected=true]')
    expect(open?.textContent).toBe(name)
  }, 60_000)

test.each(['devices', 'devices/nowhere'])(
  'the address "%s" leads to the first tab of the same game',
  async (place) => {
    const { studio, open } = await startScreenTest()
    const ada = studio.world.member('Ada Brandt', 'admin')
    studio.world.game('Comet')
    const { id } = studio.world.game('Zephyr')
    const page = await open(devkits, { as: ada, at: `/games/${id}/${place}` })
    await page.sees('Zephyr')
    await seesTab('Xbox')
    await page.press('Playstation 5')
    await page.sees('PS5 Target manager and publishing tools are not available')
    await seesTab('Playstation 5')
    await page.sees('Zephyr')
  },
)
