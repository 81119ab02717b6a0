import { expect, test, vi } from 'vitest'

import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { inviteToNamespace } from '../../../studio/services/invitations.ts'
import { joinNamespaceInvitation } from '../../../shared/api/invitations/operations.ts'
import { createUserNamespacesConfig } from '../../../shared/api/users/operations.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { AppStateSessionHelper, PENDING_LINK_KEY } from '../../foundation/state/state.ts'
import { NIMBREL_ROLES } from '../../foundation/roles/roles.ts'
import { lastOpenGamePath } from '../game-choice/game-choice.ts'
import { SettingModal } from '../frame/places.ts'
import { fill } from '../page-feature.tsx'
import { startScreenTest } from '../testing/screen-test.tsx'
import { ChannelInvitationNotGrantedAccessDialog, LinkFollower, links } from './links.ts'

const SCHEME = 'kelvo-hub://redirect-page'
const around = {
  parts: [
    fill(ChannelInvitationNotGrantedAccessDialog, () => <p>no access</p>),
    fill(SettingModal, () => <p>the settings</p>),
  ],
}

test("each link opens the page of what it names, or says that it doesn't exist", async () => {
  const { studio, open, openLink } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const luis = studio.world.member('Luis Ferreira', 'user')
  const comet = studio.world.game('Comet')
  const inComet = `at /games/${comet.id}`
  const toComet = `${SCHEME}/games/${comet.id}`
  const nightly = comet.channel('Nightly')
  const old = comet.playtest('Boss fight', 'completed', { archived: true })
  const secret = comet.channel('Secret', { public: false, created_by: ada.userId })

  // The link that starts the hub arrives before there is a page.
  openLink(`${toComet}/channels/${nightly.id}/tracks/t0`)
  const page = await open([links, around], { as: luis, at: menus.games, providers: [LinkFollower] })
  await page.sees(`${inComet}/channels/distribution/${nightly.id}?trackId=t0`)
  const leads = async (link: string, place: string) => {
    openLink(link)
    await page.sees(place)
  }
  await leads(
    `${toComet}/channels/${nightly.id}/tracks/t1?play=true`,
    `${inComet}/channels/distribution/${nightly.id}?play=true&trackId=t1`,
  )
  await leads(
    `${toComet}/channels/${old.id}/tracks/t2?download=true`,
    `${inComet}/channels/playtestArchived/${old.id}?download=true&trackId=t2`,
  )
  await page.press('Application Settings')
  await page.sees('the settings')
  await leads(`${toComet}/versions/v1/builds/b1?redirectTo=build`, `${inComet}/versions/v1/build?buildId=b1`)
  await page.seesNot('the settings')
  await leads(`${toComet}/channels/${nightly.id}`, `${inComet}/channels/discover`)
  const crash = `/games/${comet.id}/crash/issue/i1`
  await leads(`kelvo-hub:/${crash}?versionId=v1&eventId=e1&play=true`, `at ${crash}?eventId=e1&versionId=v1`)
  await leads(
    `kelvo-hub://games/${comet.id}/channels/distribution/${nightly.id}?play=true`,
    `${inComet}/channels/distribution/${nightly.id}`,
  )
  await leads(`${toComet}/channels/gone/tracks/t1`, 'Channel not found.')
  await leads(`${SCHEME}/games/gone`, 'Game not found.')
  await leads(`${toComet}?namespace=elsewhere`, 'Namespace not found.')
  await leads(`${toComet}/channels/${secret.id}/tracks/t1`, 'no access')
  await vi.waitFor(() => expect(localStorage.getItem(PENDING_LINK_KEY)).toBe('null'))
})

test("a link opens another of the member's studios, and another link leads back home", async () => {
  const { studio, open, openLink } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  world.game('Comet')
  tenantOf(world).featureFlags.kelvo_connect = true
  const organization = world.organization('Lantern Works', 'lanternworks')
  const weekly = world.game('Tidewalker', { organization }).channel('Weekly')
  const ivo = world.member('Ivo Brandl', 'admin', organization)
  const { id: invitationId } = inviteToNamespace(world, ada, 'lanternworks', ivo)
  const asAda = { apiParam: studio.apiParam(ada), namespace: ada.namespace }
  await joinNamespaceInvitation({ ...asAda, invitationId })
  await createUserNamespacesConfig({ ...asAda, body: { config: { pinned_namespaces: ['lanternworks'] } } })

  const getPlace = async () => {
    const session = await AppStateSessionHelper.safeGetSession()
    return [session?.namespace, session?.roles]
  }
  const page = await open([links], { as: ada, at: menus.games, providers: [LinkFollower] })
  const gameId = weekly.row.game_id
  openLink(`${SCHEME}/games/${gameId}/channels/${weekly.id}/tracks/t1?namespace=lanternworks`)
  await page.sees(`at /games/${gameId}/channels/distribution/${weekly.id}?trackId=t1`)
  expect(await getPlace()).toEqual(['lanternworks', [NIMBREL_ROLES.USER]])
  openLink(`${SCHEME}/?redirectTo=selectNamespace&namespace=${ada.namespace}`)
  await page.sees(`at ${lastOpenGamePath(ada.namespace)}`)
  await vi.waitFor(async () => expect(await getPlace()).toEqual([ada.namespace, [NIMBREL_ROLES.ADMIN]]))
})
