/**
 * Members' changes while everything fails. Each failure must be shown only once, typed text must stay, and nothing may
 * be created twice.
 */
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, describe, expect, test } from 'vitest'

import { presetsOf } from '../../studio/services/config.ts'
import { registryOf } from '../../studio/services/devices.ts'
import { streamsOf } from '../../studio/world/events.ts'
import type { World } from '../../studio/world/world.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { pressFirst } from '../harness/use-screen.ts'
import { startBadDay } from './bad-day.ts'
import type { BadDay } from './bad-day.ts'

const nightly = '/games/{Comet}/channels/distribution/{Nightly}'
const discover = '/games/{Comet}/channels/discover'
const playstations = '/games/{Comet}/devices/ps5Manager'

const dialog = (page: Page) => page.getByRole('dialog').last()
const choose = async (page: Page, field: string, option: string) => {
  await dialog(page).getByRole('combobox', { name: field }).click()
  await page.getByRole('option', { name: option }).first().click()
}

async function invite(page: Page, name: string): Promise<void> {
  await dialog(page).getByPlaceholder('Search people or group').fill(name)
  await page.getByRole('option', { name }).click()
}
const countInvitations = (world: World) =>
  streamsOf(world).history.filter(({ event }) => event.event === 'user-invited-channel').length

interface Change {
  /** The address of the page, and the buttons that open the form. */
  opens: readonly [address: string, ...presses: string[]]
  types?: Readonly<Record<string, string>>
  chooses?(page: Page): Promise<unknown>
  press: string
  /** Counts the records that the change affects. */
  count(world: World): number
  /** The expected change of the count. */
  by?: number
  /** The hub cannot find out whether the first request succeeded. So a second press repeats it. */
  isRepeated?: boolean
}

const named = (rows: readonly { name?: string | undefined }[], name: string) =>
  rows.filter((row) => row.name === name).length

const changes: Readonly<Record<string, Change>> = {
  'a new channel': {
    opens: [discover, 'Create a Distribution Channel'],
    types: { 'Channel name': 'Night shift' },
    press: 'Create',
    count: ({ channels }) => named(channels, 'Night shift'),
  },
  'a new playtest': {
    opens: [nightly, 'Create playtest', 'Quick Playtest'],
    types: { 'Channel name': 'Night test' },
    press: 'Create',
    count: ({ channels }) => named(channels, 'Night test'),
  },
  'an invitation to a channel': {
    opens: [nightly, 'subscriber(s)', 'Invite subscribers'],
    chooses: (page) => invite(page, 'Luis Ferreira'),
    press: 'Send invitation',
    count: countInvitations,
    isRepeated: true,
  },
  'an invitation to a playtest': {
    opens: ['/games/{Comet}/channels/playtest/{Friday playtest}', 'subscriber(s)', 'Invite subscribers'],
    chooses: (page) => invite(page, 'Luis Ferreira'),
    press: 'Send invitation',
    count: countInvitations,
    isRepeated: true,
  },
  'a new track': {
    opens: [nightly, 'Add track'],
    types: { 'Track name': 'Laptop' },
    chooses: (page) => choose(page, 'Platform', 'Linux'),
    press: 'Add',
    count: ({ tracks }) => named(tracks, 'Laptop'),
  },
  'the name of a track': {
    opens: [nightly, 'Actions', 'Track', 'Rename Track'],
    types: { 'Track name': 'Workstation' },
    press: 'Save',
    count: ({ tracks }) => named(tracks, 'Workstation'),
  },
  'the launch arguments of a track': {
    opens: [nightly, 'Actions', 'Track', 'Set Launch Arguments'],
    types: { 'Launch arguments': '-night' },
    chooses: (page) => dialog(page).getByRole('button', { name: 'Save' }).click(),
    press: 'Yes',
    count: ({ tracks }) => tracks.filter((track) => JSON.stringify(track).includes('-night')).length,
  },
  'the statuses of a build': {
    opens: [nightly, 'Actions', 'Build', 'Change Statuses'],
    chooses: (page) => dialog(page).getByRole('checkbox', { name: 'do not use' }).click(),
    press: 'Save',
    count: ({ builds }) =>
      builds.filter(({ build_statuses }) => build_statuses?.some(({ name }) => name === 'Do not use')).length,
  },
  'the description of a channel': {
    opens: [nightly, 'Channel settings'],
    async chooses(page) {
      await dialog(page).getByRole('button', { name: 'Edit Description' }).click()
      await dialog(page).getByRole('textbox', { name: 'Description' }).fill('For the night')
    },
    press: 'Save',
    count: ({ channels }) => channels.filter(({ description }) => description === 'For the night').length,
  },
  'new launch arguments': {
    opens: [discover, 'Launch Arguments', 'Add new'],
    types: { Name: 'At night', 'Launch arguments': '-dark' },
    async chooses(page) {
      await dialog(page).getByRole('radio', { name: 'Global' }).click()
      await choose(page, 'Platform', 'Linux')
    },
    press: 'Add',
    count: (world) => named(presetsOf(world), 'At night'),
  },
  'the deletion of launch arguments': {
    opens: [discover, 'Launch Arguments', 'Delete'],
    press: 'Delete',
    count: (world) => presetsOf(world).length,
    by: -1,
  },
  'a new devkit': {
    opens: [playstations, 'Register'],
    types: { 'Device name': 'Attic', 'IP address': '192.0.2.99' },
    press: 'Add',
    count: (world) => named(registryOf(world).devices, 'Attic'),
  },
  'the name of a devkit': {
    opens: [playstations, 'Sound booth: Actions', 'Edit'],
    types: { 'Device name': 'Sound room' },
    press: 'Save',
    count: (world) => named(registryOf(world).devices, 'Sound room'),
  },
  'the deletion of a devkit': {
    opens: [playstations, 'Art corner: Actions', 'Delete'],
    press: 'Delete',
    count: (world) => named(registryOf(world).devices, 'Art corner'),
    by: -1,
  },
  'a new group of devkits': {
    opens: [playstations],
    async chooses(page) {
      await page.getByRole('button', { name: 'Add', exact: true }).click()
      await dialog(page).getByRole('textbox').first().fill('Night shift')
    },
    press: 'Add',
    count: (world) => named(registryOf(world).groups, 'Night shift'),
  },
  'the deletion of a track': {
    opens: [nightly, 'Actions', 'Track', 'Delete Track'],
    press: 'Delete',
    count: ({ tracks }) => tracks.length,
    by: -1,
  },
  'the archiving of a channel': {
    opens: [nightly, 'Channel settings', 'Archive channel'],
    press: 'Yes',
    count: ({ channels }) => channels.filter(({ archived }) => archived).length,
  },
}

/** Runs in the page. Returns the content of the form. */
const READ_FORM = `[...document.querySelectorAll('[role=dialog] :is(input, textarea)')]
  .filter((field) => field.checkVisibility())
  .map((field) => (/checkbox|radio/.test(field.type) ? field.checked : field.value))`

/** The requests that change data, except for those of the session, which the hub retries by itself. */
const WRITES = ['POST', 'PUT', 'PATCH', 'DELETE'].flatMap((method) =>
  ['channel', 'config', 'profiling', 'buildinfo'].map((service) => `${method} /${service}/*`),
)

describe.runIf(hasBrowser)('a change while everything fails:', () => {
  let day: BadDay
  beforeAll(async () => {
    day = await startBadDay()
  })
  afterAll(() => day?.stop())
  afterEach(() => day.heal())

  test.each(Object.entries(changes))(
    '%s',
    async (_, { opens, types = {}, chooses, press, count, by = 1, isRepeated = false }) => {
      const { page, studio } = day
      const [address, ...presses] = opens
      await day.start(address)
      for (const name of presses) await pressFirst(page, name)
      for (const [name, text] of Object.entries(types))
        await dialog(page).getByRole('textbox', { name }).fill(text)
      await chooses?.(page)
      const button = dialog(page).getByRole('button', { name: press, exact: true })
      await button.waitFor()
      const title = await dialog(page).getByRole('heading').first().innerText()
      // A successful change may open another dialog.
      const form = dialog(page).and(page.getByRole('dialog', { name: title, exact: true }))
      const isOpen = async () => (await form.count()) > 0
      const alerts = dialog(page).getByRole('alert').filter({ hasText: /\w/ })
      const countTold = async () => (await day.countMessages()) + (await alerts.count())
      const hasEnded = async () => (await countTold()) > 0 || !(await isOpen())
      const readForm = () => page.evaluate(READ_FORM)
      const typed = await readForm()
      const before = count(studio.world)

      day.fillDisk()
      studio.faults.every('*', { status: 500 })
      await button.click()
      await day.hurry(() => expect.poll(countTold).toBe(1))
      studio.faults.clear()
      await day.closeMessages()

      await day.refuseToken()
      await day.loseNetwork()
      await day.findNetwork()
      await day.settled()
      await day.closeMessages()
      expect(await readForm()).toEqual(typed)
      expect(count(studio.world)).toBe(before)

      // The studio makes the change, but its reply gets lost.
      for (const write of WRITES) studio.faults.every(write, { cutAfterBytes: 0 })
      await button.click()
      await expect.poll(() => count(studio.world)).toBe(before + by)
      studio.faults.clear()
      await day.hurry(() => expect.poll(hasEnded).toBe(true))
      if (await isOpen()) {
        expect(await readForm()).toEqual(typed)
        await day.closeMessages()
        await button.click()
      }
      await day.hurry(() => expect.poll(isOpen).toBe(false))
      await day.settled()
      expect(count(studio.world)).toBe(before + (isRepeated ? 2 * by : by))
    },
  )
})
