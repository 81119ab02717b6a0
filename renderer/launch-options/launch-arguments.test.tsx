import { expect, test, vi } from 'vitest'

import { addPreset, presetsOf } from '../../studio/services/config.ts'
import type { Member } from '../../studio/world/rows.ts'
import { launchArgumentProxy } from '../foundation/proxies/proxies.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { find, findAll } from '../widgets/testing.tsx'
import { LaunchArgumentsDialog } from './launch-arguments-dialog.tsx'
import { savePresetOfMachine } from './save-preset.ts'

const WINDOWS = 7
/** A platform that presets can have, but on which no game can be played. */
const EDITOR = 99

async function startPresetTest() {
  const { studio, open } = await startScreenTest()
  const comet = studio.world.game('Comet')
  const game = { namespace: studio.world.namespace, gameId: comet.id }
  return {
    studio,
    gameId: comet.id,
    ofAll: () => presetsOf(studio.world).map(({ name, value }) => `${name} ${value}`),
    ofMachine: async () =>
      (await launchArgumentProxy.getLaunchArgumentListByGameId(comet.id)).map(
        ({ label, argument }) => `${label} ${argument}`,
      ),
    openDialog: (as: Member) => open(<LaunchArgumentsDialog {...game} onClose={() => {}} />, { as }),
  }
}

const choosePlatform = () =>
  vi.waitFor(() => {
    find('[role=combobox]').dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
    find('[role=option]').click()
  })

test('presets are created for all members or for this machine, and names stay unique', async () => {
  const { studio, gameId, ofAll, ofMachine, openDialog } = await startPresetTest()
  addPreset(studio.world, gameId, { name: 'Storm', value: '-storm', platform_id: WINDOWS })
  const page = await openDialog(studio.world.member('Ada Brandt', 'admin'))
  await page.press('Add new')
  find('[role=radio]', 'Global').click()
  await page.types('*Name', 'Storm')
  await page.types('*Launch arguments', '-calm')
  await choosePlatform()
  await page.press('Add')
  await page.sees('Launch arguments name already exist')

  await page.types('*Name', 'Calm')
  await page.press('Add')
  await page.sees('New launch arguments created')
  expect(ofAll()).toEqual(['Storm -storm', 'Calm -calm'])

  const add = async (name: string) => {
    // Wait until the previous dialog has closed.
    await page.seesNot('New Launch Arguments')
    await page.press('Add new')
    await page.types('*Name', name)
    await page.types('*Launch arguments', '-mine')
    await choosePlatform()
    await page.press('Add')
  }
  await add('Mine')
  await add('MINE')
  await page.sees('Launch arguments with this label already exist')
  expect(await ofMachine()).toEqual(['Mine -mine'])
})

test("editing a shared preset keeps a colleague's changes, and deleting one that was renamed is refused", async () => {
  const { studio, gameId, ofAll, openDialog } = await startPresetTest()
  addPreset(studio.world, gameId, { name: 'Storm', value: '-storm', platform_id: WINDOWS })
  const [storm] = presetsOf(studio.world)
  const page = await openDialog(studio.world.member('Ada Brandt', 'admin'))
  await page.press('Edit')
  storm!.name = 'Tempest'
  await page.types('*Launch arguments', '-storm=9')
  await page.press('Update')
  await page.sees('Tempest')
  expect(ofAll()).toEqual(['Tempest -storm=9'])

  const answer = () => findAll('button', 'Delete').at(-1)!.click()
  await page.press('Delete')
  await page.sees('Do you really want to delete?')
  storm!.name = 'Calm'
  answer()
  await page.sees('A colleague has changed this meanwhile')
  await page.sees('Calm')
  await page.press('Delete')
  await page.sees('Do you really want to delete?')
  answer()
  await vi.waitFor(() => expect(ofAll()).toEqual([]))
})

test('a preset with a platform that is not offered can only be saved with another one', async () => {
  const { studio, gameId, openDialog } = await startPresetTest()
  addPreset(studio.world, gameId, { name: 'Storm', value: '-storm', platform_id: EDITOR })
  const page = await openDialog(studio.world.member('Ada Brandt', 'admin'))
  await page.press('Edit')
  await vi.waitFor(() => expect(find('button', 'Update').matches(':disabled')).toBe(true))
  await choosePlatform()
  await page.press('Update')
  await vi.waitFor(() => expect(presetsOf(studio.world)[0]?.platform_id).not.toBe(EDITOR))
})

test.each([
  ['admin', ['Edit', 'Delete', 'Edit', 'Delete']],
  ['developer', ['Edit', 'Delete', 'Edit']],
  ['qa', ['Edit', 'Delete']],
] as const)(
  'the role %s gives a member the buttons %j for a preset of their own and one of all members',
  async (role, buttons) => {
    const { studio, gameId, openDialog } = await startPresetTest()
    addPreset(studio.world, gameId, { name: 'of all', value: '-all', platform_id: WINDOWS })
    const mine = { label: 'mine', argument: '-mine', platformId: WINDOWS }
    await launchArgumentProxy.addNewLaunchArgument({ gameId, ...mine })
    const page = await openDialog(studio.world.member('Mina Okafor', role))
    await page.sees('-all')
    const shown = findAll('[role=dialog] button').map(({ title }) => title)
    expect(shown.filter((title) => title === 'Edit' || title === 'Delete')).toEqual(buttons)
  },
)

test('a preset of this machine can be renamed, even if only the case changes, but never to the name of another', async () => {
  const { gameId, ofMachine } = await startPresetTest()
  const save = (label: string, argument: string, instead?: string) =>
    savePresetOfMachine({ gameId, preset: { label, argument, platformId: WINDOWS }, instead })
  await save('Calm', '-a')
  await save('Storm', '-b')
  expect(await save('storm', '-c', 'Calm')).toBe(false)
  expect(await save('calm', '-d', 'Calm')).toBe(true)
  expect(await save('calm', '-e', 'calm')).toBe(true)
  expect(new Set(await ofMachine())).toEqual(new Set(['Storm -b', 'calm -e']))
})
