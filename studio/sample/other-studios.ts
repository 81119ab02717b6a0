/** Other studios beside the sample studio: one in which Ada also works, one that invites her, and two new ones. */
import { acceptInvitation, inviteToNamespace } from '../services/invitations.ts'
import { pinNamespace } from '../services/own-account.ts'
import { introduce } from '../services/sign-in-page.ts'
import { tenantOf } from '../services/tenant-manager.ts'
import type { ChannelBuilder } from '../world/builders.ts'
import { addHitch } from '../world/hitches.ts'
import type { Member } from '../world/rows.ts'
import type { World } from '../world/world.ts'
import { hostPlatform } from './platforms.ts'

export function fillOtherStudios(world: World, ada: Member): void {
  fillJoinedStudio(world, ada)
  fillInvitingStudio(world, ada)
  fillNewStudio(world)
  fillEmptyStudio(world, ada)
}

function fillJoinedStudio(world: World, ada: Member): void {
  const organization = world.organization('Lantern Works', 'lanternworks')
  const ivo = world.member('Ivo Brandl', 'admin', { namespace: organization.namespace })
  introduce(world, ivo, 'Works for Northlight Games too, as Ada does for him; both are new to the tour')
  join(world, ada, ivo)
  join(world, ivo, ada)
  beginOnboarding(world, ivo)
  fillDemoGame(world, organization.namespace)
  const game = world.game('Tidewalker', { organization })
  const build = game.build({ platform: hostPlatform, playable: true })
  game.channel('Weekly', { description: 'What we show our friends.' }).track('Desktop', build)
  game.crash('The tide came in twice', { build, times: 4 })
  addHitch(world, game.id, build.row, { level_name: 'Sandbank' })
}

/** The guest has accepted the owner's invitation, and has pinned the studio. */
function join(world: World, guest: Member, owner: Member): void {
  acceptInvitation(world, inviteToNamespace(world, guest, owner.namespace, owner))
  pinNamespace(world, guest, owner.namespace)
}

function fillInvitingStudio(world: World, ada: Member): void {
  const organization = world.organization('Saltmarsh Studio', 'saltmarsh')
  const owner = world.member('Tove Lind', 'admin', { namespace: organization.namespace })
  introduce(world, owner, 'Has invited Ada, who has not answered yet')
  world.game('Lighthouse', { organization }).build({ name: 'First walk', playable: true })
  inviteToNamespace(world, ada, organization.namespace, owner)
}

/** This studio has only the demo game that every studio gets, and its members are welcomed with a tour. */
function fillNewStudio(world: World): void {
  const organization = world.organization('Fernhollow', 'fernhollow')
  const admin = world.member('Remy Castell', 'admin', { namespace: organization.namespace })
  introduce(world, admin, 'Has just begun: is welcomed, and may take the tour')
  beginOnboarding(world, admin)
  const channel = fillDemoGame(world, organization.namespace)

  const follower = world.member('Selma Arslan', 'admin', { namespace: organization.namespace })
  introduce(world, follower, 'Follows the channel of the demo game, and so is shown all of the tour')
  beginOnboarding(world, follower)
  channel.subscribe(follower)
}

/** A studio without any game, not even the demo. */
function fillEmptyStudio(world: World, ada: Member): void {
  const { namespace } = world.organization('Blank Page', 'blankpage')
  const admin = world.member('Nora Quist', 'admin', { namespace })
  introduce(world, admin, 'Has set nothing up yet: there is no game, no channel and no build')
  beginOnboarding(world, admin)
  join(world, ada, admin)
}

function beginOnboarding(world: World, { namespace, userId }: Member): void {
  const tenant = tenantOf(world, namespace)
  Object.assign(tenant.status, { version: '2025.3.0', onboarding_state: 'ONBOARDING_START' })
  tenant.newcomers.add(userId)
}

/** The game, its channel and its builds belong to the maker and cannot be deleted. */
export function fillDemoGame(world: World, namespace: string): ChannelBuilder {
  const organization = world.organizations.find((other) => other.namespace === namespace)!
  const demo = world.game('Quarkfall', { organization, isDefault: true })
  const version = demo.version('1.0.0', { is_default: true })
  const channel = demo.channel('Demo builds', {
    description: 'A finished little game to try the hub with.',
    is_default: true,
    created_by: '',
  })
  for (const [name, platform] of Object.entries({ Windows: 'windows', macOS: 'macos', Linux: 'linux' })) {
    const build = version.build({ platform, name: 'Quarkfall', playable: true, row: { is_default: true } })
    channel.track(name, build).row.is_default = true
  }
  return channel
}
