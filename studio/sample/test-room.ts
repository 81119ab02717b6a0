/** The shared devices of the studio, for every platform that has devkits. */
import { addDevice, addDeviceGroup } from '../services/devices.ts'
import type { World } from '../world/world.ts'

const rooms: Record<string, Record<string, string[]>> = {
  'Test room': {
    ps5: ['Test room, left', 'Test room, right', 'Test room, window'],
    xsx: ['Test room, shelf'],
    'nintendo-switch': ['Test room, docked'],
  },
  'Second floor': {
    ps5: ['Sound booth', 'Art corner'],
    ps4: ['Second floor, old one'],
    xboxonegdk: ['Second floor, cupboard'],
    xsx: ['Producer'],
  },
  Phones: {
    'android::arm64-v8a': ['Phone, large', 'Phone, cheap', 'Tablet'],
    'android::x86_64': ['Emulator'],
    ios: ['Phone, newest', 'Phone, four years old'],
  },
}

export function fillTestRoom(world: World): void {
  let address = 40
  for (const [room, platforms] of Object.entries(rooms)) {
    const devices = Object.entries(platforms).flatMap(([platform, names]) =>
      names.map((name) => addDevice(world, name, { platform, address: `192.0.2.${address++}` })),
    )
    addDeviceGroup(world, room, devices)
  }
}
