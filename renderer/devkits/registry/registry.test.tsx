import { expect, test, vi } from 'vitest'

import { createDeviceGroupMember } from '../../../shared/api/devices/operations.ts'
import type { Device, DeviceGroup } from '../../../shared/api/devices/records.ts'
import { addDevice, addDeviceGroup } from '../../../studio/services/devices.ts'
import type { Studio } from '../../../studio/studio.ts'
import type { World } from '../../../studio/world/world.ts'
import { screen, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { devkits } from '../devkits.tsx'

const addPS5 = (world: World, name: string, address: string) =>
  addDevice(world, name, { platform: 'ps5', address })

/** Opens the page without any tools, since registered devices are shown even then. */
async function openRegistry(fill: (world: World) => unknown, prepare = (_studio: Studio): unknown => null) {
  const env = { KELVO_HUB_ENABLE_FEATURE_MULTIPLE_DEVICE: 'true' }
  const { studio, open } = await startScreenTest({ env })
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  fill(world)
  prepare(studio)
  const page = await open(devkits, { as: ada, at: `/games/${world.game('Comet').id}/devices/ps5Manager` })
  return { studio, page }
}

const inDialog = { inDialog: true }

const dialogSays = (text: string) =>
  vi.waitFor(() => expect(findAll('[role=dialog]').at(-1)?.textContent).toContain(text), 60_000)

async function choose(row: string, entry: string): Promise<void> {
  await vi.waitFor(() => {
    const found = findAll('tr').find(({ textContent }) => textContent.includes(row))
    found!.querySelector<HTMLElement>('[aria-haspopup=menu]')!.click()
  }, 60_000)
  await screen.press(entry)
}

const sentMembers = ({ requests }: Pick<Studio, 'requests'>) =>
  requests.filter(({ method, path }) => method === 'POST' && path.endsWith('/members')).at(-1)?.body

test('a member can register a device and create a group with it', async () => {
  let left!: Device
  const { studio, page } = await openRegistry((world) => (left = addPS5(world, 'Left', '192.0.2.40')))
  await page.press('Register')
  await page.types('Device name*', 'Booth')
  await page.types('IP address*', '--all')
  await page.sees('--all is not an address')
  await page.types('IP address*', ' 192.0.2.40 ')
  await page.press('Add', inDialog)
  await page.sees('192.0.2.40 is registered as Left')
  await page.types('IP address*', '192.0.2.45')
  await page.press('Add', inDialog)
  await page.sees('"Booth" added')
  await page.sees('192.0.2.45')

  await page.press('Add')
  await page.types('Device group name*', 'Night soak\n')
  await dialogSays('Add Device Group for “Night soak”')
  for (const name of ['Left', 'Booth']) {
    await page.types('Add device', name)
    await page.choose(name)
  }
  await page.press('Add', inDialog)
  await page.sees('"Night soak" updated')
  await page.sees('2 Device')
  expect(findAll('[role=dialog]')).toEqual([])
  expect(sentMembers(studio)).toEqual({ members: [expect.not.stringMatching(left.id), left.id] })
})

test('changing a group keeps what colleagues have changed in it', async () => {
  let devices!: Device[]
  let group!: DeviceGroup
  const { studio, page } = await openRegistry((world) => {
    devices = ['Left', 'Right', 'Booth'].map((name, at) => addPS5(world, name, `192.0.2.${at}`))
    group = addDeviceGroup(world, 'Soak', [devices[0]!])
  })
  const [left, right, booth] = devices.map(({ id }) => id)
  await page.press('1 Device')
  await dialogSays('Left')
  await createDeviceGroupMember({
    apiParam: studio.apiParam(),
    namespace: studio.world.namespace,
    deviceGroupId: group.id,
    bodyParams: { members: [left!, right!] },
  })
  await page.types('Add device', 'Booth')
  await page.choose('Booth')
  await page.press('Add', inDialog)
  await page.sees('"Soak" updated')
  expect(sentMembers(studio)).toEqual({ members: [left, right, booth] })
  await dialogSays('Right')

  studio.faults.next('POST *', { status: 409, body: { errorCode: 1, errorMessage: 'It runs a test' } })
  await page.press('Remove Left')
  await page.sees('It runs a test')
  await page.press('Remove Left')
  await page.sees('2 Device')
  expect(sentMembers(studio)).toEqual({ members: [right, booth] })
})

test('a deleted device leaves its groups, and a device that was renamed since is not deleted', async () => {
  let left!: Device
  const { page } = await openRegistry((world) => {
    left = addPS5(world, 'Left', '192.0.2.40')
    addDeviceGroup(world, 'Soak', [left])
  })
  await choose('192.0.2.40', 'Delete')
  left.name = 'Certification'
  await page.press('Delete', inDialog)
  await page.sees('A colleague has changed this meanwhile')
  await page.sees('Certification')
  await choose('192.0.2.40', 'Delete')
  await page.press('Delete', inDialog)
  await page.sees('"Certification" deleted')
  await page.sees('0 Device')
})

test('a group to which a colleague has just added a device is not deleted', async () => {
  let group!: DeviceGroup
  const { page } = await openRegistry((world) => (group = addDeviceGroup(world, 'Soak', [])))
  await choose('Soak', 'Delete')
  group.total_members = 1
  await page.press('Delete', inDialog)
  await page.sees('A colleague has changed this meanwhile')
  await page.sees('1 Device')
})

test('platforms that cannot be read can be requested again, since the devices depend on them', async () => {
  let mend = () => {}
  const { page } = await openRegistry(
    (world) => addPS5(world, 'Left', '192.0.2.40'),
    ({ faults }) => (mend = faults.every('GET */platforms', { status: 403 })),
  )
  await page.find('Refresh')
  mend()
  await page.press('Refresh')
  await page.sees('192.0.2.40')
})
