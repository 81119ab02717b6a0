import { expect, test } from 'vitest'

import { addDevice, addDeviceGroup } from '../../../studio/services/devices.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { DeviceCodec } from './records.ts'

checkOperations('devices', operations, ({ world }) => {
  const { namespace } = world
  const device = addDevice(world, 'Test room', { platform: 'ps5', address: '192.0.2.40' })
  addDevice(world, 'Lab', { platform: 'xsx', address: '192.0.2.41' })
  const group = addDeviceGroup(world, 'Consoles', [device])
  const DEVICES = `/channel/namespaces/${namespace}/devices`
  const GROUPS = `/channel/namespaces/${namespace}/device-groups`
  const changes = { name: 'Den', description: 'Second floor', ip_address: 'den.local' }
  const newDevice = { ...changes, platform_id: device.platform_id }
  const fields = { name: 'Living room', description: '' }
  const oneDevice = { namespace, deviceId: device.id }
  const oneGroup = { namespace, deviceGroupId: group.id }
  return {
    fetchDeviceList: {
      with: { namespace, platformType: device.platform_id },
      asks: `GET ${DEVICES}?platformType=${device.platform_id}`,
      reply: { data: [{ name: 'Test room' }] },
    },
    createDevice: {
      with: { namespace, bodyParams: newDevice },
      asks: `POST ${DEVICES}`,
      body: newDevice,
      reply: newDevice,
    },
    fetchDevice: {
      with: oneDevice,
      asks: `GET ${DEVICES}/${device.id}`,
      reply: { ip_address: '192.0.2.40' },
    },
    updateDevice: {
      with: { ...oneDevice, bodyParams: changes },
      asks: `PUT ${DEVICES}/${device.id}`,
      body: changes,
      after: () => expect(device).toMatchObject(changes),
    },
    deleteDevice: {
      with: oneDevice,
      asks: `DELETE ${DEVICES}/${device.id}`,
      after: () => expect(group.total_members).toBe(0),
    },
    fetchDeviceGroupList: {
      with: { namespace, search: 'cons' },
      asks: `GET ${GROUPS}?search=cons`,
      reply: { data: [{ total_members: 1 }] },
    },
    createDeviceGroup: {
      with: { namespace, bodyParams: fields },
      asks: `POST ${GROUPS}`,
      body: fields,
      reply: { ...fields, total_members: 0 },
    },
    fetchDeviceGroup: { with: oneGroup, asks: `GET ${GROUPS}/${group.id}`, reply: { name: 'Consoles' } },
    updateDeviceGroup: {
      with: { ...oneGroup, bodyParams: fields },
      asks: `PUT ${GROUPS}/${group.id}`,
      body: fields,
      after: () => expect(group).toMatchObject(fields),
    },
    deleteDeviceGroup: { with: oneGroup, asks: `DELETE ${GROUPS}/${group.id}` },
    fetchDeviceGroupMemberList: {
      with: oneGroup,
      asks: `GET ${GROUPS}/${group.id}/members`,
      reply: { members: [{ id: device.id }] },
    },
    createDeviceGroupMember: {
      with: { ...oneGroup, bodyParams: { members: [] } },
      asks: `POST ${GROUPS}/${group.id}/members`,
      body: { members: [] },
      after: () => expect(group.total_members).toBe(0),
    },
  }
})

test('a device needs an `ip_address`, which may be empty', () => {
  const texts = { created_at: '', description: '', id: '', name: '', updated_at: '' }
  const device = { ...texts, deleted_at: null, platform_id: 1 }
  expect(DeviceCodec.is({ ...device, ip_address: '' })).toBe(true)
  expect(DeviceCodec.is(device)).toBe(false)
})
