/** The devkits that the studio's members share. */
import type { Device, DeviceGroup } from '../../shared/api/devices/records.ts'
import { list, number, record, text } from '../../shared/core/codec.ts'
import { contains } from '../http/filters.ts'
import { bodyOf, errorCodes, existing, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { platformOf } from '../world/platforms.ts'
import { contributors } from '../world/roles.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

/**
 * Keeps the devkits of each namespace and the groups they belong to, and serves the routes that
 * list, add, change and delete them. The state is one Registry per namespace in each world,
 * created by registryOf at first use. Groups refer to devices by id, so deleting a device also has
 * to update the groups. The exported add functions fill the same registries, but without the
 * checks that the routes make.
 */
const devicesPath = '/channel/namespaces/{namespace}/devices'
const groupsPath = '/channel/namespaces/{namespace}/device-groups'

/**
 * memberIds holds ids of devices in the same registry. total_members is stored beside it and has
 * to equal its length.
 */
interface GroupRow extends DeviceGroup {
  memberIds: string[]
}

/**
 * Deleting replaces these arrays with new ones, so read them from the registry each time and do
 * not hold on to one.
 */
interface Registry {
  devices: Device[]
  groups: GroupRow[]
}

const registriesOf = perWorld(() => new Map<string, Registry>())

export function registryOf(world: World, namespace = world.namespace): Registry {
  const registries = registriesOf(world)
  const registry = registries.get(namespace) ?? { devices: [], groups: [] }
  // Stores a new registry at once; otherwise a device pushed into it would be lost with the next
  // call. For a known namespace this sets the same object again.
  registries.set(namespace, registry)
  return registry
}

const fieldsOf = (world: World, kind: string) => ({
  id: world.newId(kind),
  created_at: world.time(),
  updated_at: world.time(),
  deleted_at: null,
})

/** `addDevice(world, 'Test room 1', { platform: 'ps5', address: '192.0.2.40' })` */
export function addDevice(
  world: World,
  name: string,
  { platform, address }: { platform: string; address: string },
): Device {
  const platformId = platformOf(platform).id
  const device = {
    ...fieldsOf(world, 'device'),
    name,
    description: '',
    ip_address: address,
    platform_id: platformId,
  }
  // Called without a namespace, so the device lands in the world's own one.
  registryOf(world).devices.push(device)
  return device
}

/** For tests that need more than one page of the backend, which holds 20. */
export const addDevices = (world: World, platform: string, count: number): Device[] =>
  Array.from({ length: count }, (_, at) =>
    addDevice(world, `Shelf ${at + 1}`, { platform, address: `198.51.100.${at + 1}` }),
  )

export function addDeviceGroup(
  world: World,
  name: string,
  devices: readonly Device[] = [],
  namespace?: string,
): DeviceGroup {
  const group = { ...fieldsOf(world, 'device group'), name, description: '' }
  // The count and the ids come from the same list, so they agree from the start.
  const row = { ...group, total_members: devices.length, memberIds: devices.map(({ id }) => id) }
  registryOf(world, namespace).groups.push(row)
  // This is the stored row, not a copy. The POST route depends on that when it adds the
  // description afterwards.
  return row
}

const DeviceFieldsCodec = record({ name: text, description: text, ip_address: text })
const GroupFieldsCodec = record({ name: text, description: text })

export const devices = defineService('devices', {
  [`GET ${devicesPath}`]: (call) => {
    const { platformType } = call.query
    // A list is for one platform at a time. A missing or empty platformType is refused, not
    // answered with all devices.
    if (!platformType) return refuse(400, errorCodes.validation, 'platformType is missing')
    // The query holds text and the device a number, so the id is turned into text: platform 3
    // matches '3'.
    const rows = registryOf(call.world, call.path.namespace).devices.filter(
      ({ name, ip_address, platform_id }) =>
        String(platform_id) === platformType && contains(`${name} ${ip_address}`, call.query['search']),
    )
    return cutPage(call, rows)
  },
  [`POST ${devicesPath}`]: onlyFor(contributors, (call) => {
    const { world } = call
    // Read apart from the other fields because PUT shares their codec and does not take a
    // platform: a device keeps the one it was registered with.
    const { platform_id } = bodyOf(call, record({ platform_id: number }))
    const { name, description, ip_address } = bodyOf(call, DeviceFieldsCodec)
    // True when no platform has this id, which includes a world that has no platforms at all.
    if (world.platforms.every(({ id }) => id !== platform_id)) {
      return refuse(400, errorCodes.validation, 'there is no such platform')
    }
    const { devices } = registryOf(world, call.path.namespace)
    // An address may be used once for each platform, so the same one is accepted for a device of
    // another platform.
    const other = devices.find(
      (known) => known.ip_address === ip_address && known.platform_id === platform_id,
    )
    if (other) return refuse(409, errorCodes.conflict, `${ip_address} is registered as ${other.name}`)
    const device = { ...fieldsOf(world, 'device'), name, description, ip_address, platform_id }
    devices.push(device)
    return device
  }),
  [`GET ${devicesPath}/{deviceId}`]: deviceOf,
  [`PUT ${devicesPath}/{deviceId}`]: onlyFor(contributors, (call) => {
    const { name, description, ip_address } = bodyOf(call, DeviceFieldsCodec)
    // Writes into the stored record, so nothing has to be put back. The id, the platform and the
    // time of creation stay as they were.
    Object.assign(deviceOf(call), { name, description, ip_address, updated_at: call.world.time() })
  }),
  [`DELETE ${devicesPath}/{deviceId}`]: onlyFor(contributors, (call) => {
    const registry = registryOf(call.world, call.path.namespace)
    // Fetched before the list is filtered, because the groups below still need its id.
    const device = deviceOf(call)
    registry.devices = registry.devices.filter((other) => other !== device)
    // Without this, groups would keep the id of a device that is gone and count it in
    // total_members. A group that did not have the device keeps the same members.
    for (const group of registry.groups)
      setMembers(
        group,
        group.memberIds.filter((id) => id !== device.id),
      )
  }),

  [`GET ${groupsPath}`]: (call) =>
    cutPage(
      call,
      registryOf(call.world, call.path.namespace).groups.filter(({ name }) =>
        contains(name, call.query['search']),
      ),
    ),
  [`POST ${groupsPath}`]: onlyFor(contributors, (call) => {
    const { name, description } = bodyOf(call, GroupFieldsCodec)
    // Names are compared exactly and within the namespace, so "Lab" and "lab" can both be created.
    if (registryOf(call.world, call.path.namespace).groups.some((group) => group.name === name)) {
      return refuse(409, errorCodes.conflict, `device group ${name} already exists`)
    }
    // addDeviceGroup leaves the description empty, so the posted one is written into the row it
    // returns, which is also the reply.
    return Object.assign(addDeviceGroup(call.world, name, [], call.path.namespace), { description })
  }),
  [`GET ${groupsPath}/{groupId}`]: groupOf,
  [`PUT ${groupsPath}/{groupId}`]: onlyFor(contributors, (call) => {
    const { name, description } = bodyOf(call, GroupFieldsCodec)
    Object.assign(groupOf(call), { name, description, updated_at: call.world.time() })
  }),
  [`DELETE ${groupsPath}/{groupId}`]: onlyFor(contributors, (call) => {
    const registry = registryOf(call.world, call.path.namespace)
    const group = groupOf(call)
    // Removes the group alone; its devices stay registered.
    registry.groups = registry.groups.filter((other) => other !== group)
  }),
  [`GET ${groupsPath}/{groupId}/members`]: (call) => {
    const { memberIds } = groupOf(call)
    // Goes through the devices, not the ids, so members come in the order in which they were
    // registered.
    return {
      members: registryOf(call.world, call.path.namespace).devices.filter(({ id }) => memberIds.includes(id)),
    }
  },
  [`POST ${groupsPath}/{groupId}/members`]: onlyFor(contributors, (call) => {
    const { members } = bodyOf(call, record({ members: list(text) }))
    // Done for the check alone, and the devices are dropped. It comes before setMembers so that an
    // id for which deviceOf throws leaves the group unchanged. deviceOf reads the id from the
    // path, so each one is placed there in a copy of the call.
    for (const deviceId of members) deviceOf({ ...call, path: { ...call.path, deviceId } })
    // The posted ids replace the earlier members: sending one id to a group of three leaves one,
    // and an empty list empties the group.
    setMembers(groupOf(call), members)
  }),
})

function setMembers(group: GroupRow, memberIds: string[]): void {
  // Sets both fields together. Changes to the members of an existing group go through here, so the
  // count cannot drift from the ids.
  Object.assign(group, { memberIds, total_members: memberIds.length })
}

/**
 * Returns the registry's own record, which is why PUT can change it in place. An id from another
 * namespace is not found.
 */
function deviceOf({ world, path }: Call<'namespace' | 'deviceId'>): Device {
  return existing(
    registryOf(world, path.namespace).devices.find(({ id }) => id === path.deviceId),
    'device',
  )
}

/**
 * Like deviceOf, gives the stored row itself, so changes made by the callers last.
 */
function groupOf({ world, path }: Call<'namespace' | 'groupId'>): GroupRow {
  return existing(
    registryOf(world, path.namespace).groups.find(({ id }) => id === path.groupId),
    'device group',
  )
}
