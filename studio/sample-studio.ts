/** The studio that `npm start` opens: a small team, two games in the making and one that has just begun. */
import { fillComet, fillHarbor } from './sample-games.ts'
import { addDevice, addDeviceGroup } from './services/devices.ts'
import { inviteToNamespace } from './services/invitations.ts'
import { linkAccount } from './services/linked-accounts.ts'
import type { Studio } from './studio.ts'
import type { Member } from './world/rows.ts'
import type { World } from './world/world.ts'

export function fillSampleStudio({ world }: Pick<Studio, 'world'>): void {
  const ada = world.member('Ada Brandt', 'admin')
  const jonas = world.member('Jonas Weller', 'developer')
  const mina = world.member('Mina Okafor', 'qa')
  const luis = world.member('Luis Ferreira', 'user')
  world.member('Petra Novak', 'guest')
  world.group('Quality assurance', [mina, jonas])
  const playtesters = world.group('Playtesters', [luis, mina])

  const comet = fillComet(world, playtesters)
  for (const channel of comet) channel.subscribe(ada, jonas, mina)
  fillHarbor(world).subscribe(ada, luis)
  world.game('Paper Kingdom')
  linkAccount(world, ada, 'atlassian')
  fillNeighbour(world, ada)
  fillTestRoom(world)
  // Still has the password from the invitation, and is asked for a new one first.
  world.member('Sofia Lund', 'qa', { defaultPassword: true })
}

/** Another studio, which would like Ada to have a look at its game. */
function fillNeighbour(world: World, ada: Member): void {
  const organization = world.organization('Saltmarsh Studio', 'saltmarsh')
  const owner = world.member('Tove Lind', 'admin', { namespace: organization.namespace })
  world.game('Lighthouse', { organization }).build({ name: 'First walk', playable: true })
  inviteToNamespace(world, ada, organization.namespace, owner)
}

/** The consoles that everybody deploys to. */
function fillTestRoom(world: World): void {
  const devices = [
    addDevice(world, 'Test room, left', { platform: 'ps5', address: '192.0.2.40' }),
    addDevice(world, 'Test room, right', { platform: 'xsx', address: '192.0.2.41' }),
  ]
  addDeviceGroup(world, 'Test room', devices)
}
