/** The members' accounts on outside platforms. */
import type { LinkAccountResources, LinkedAccount } from '../../shared/api/linked-accounts/records.ts'
import { LinkAccountResourcesCodec } from '../../shared/api/linked-accounts/records.ts'
import { record, text } from '../../shared/core/codec.ts'
import { bodyOf, errorCodes, existing, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import type { Member } from '../world/rows.ts'
import { trackerOf } from '../world/tracker.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

/**
 * The resources hang on the account itself, so replacing or removing a link also drops its
 * selected site.
 */
type Link = LinkedAccount & { resources: LinkAccountResources }

const users = '/iam/v3/public/namespaces/{namespace}/users'
const mine = `${users}/me/platforms/{platformId}`

const linksOf = perWorld((): Link[] => [])

/** `linkSampleAccount(world, ada, 'atlassian')` */
export function linkSampleAccount(world: World, member: Member, platformId: string): LinkedAccount {
  const { userId, namespace, displayName, emailAddress } = member
  // The index decides both id and address. Index 0 gives site-1 with the tracker's address, and
  // index 1 gives site-2, whose host name starts with northlight-publishing. Only the first space
  // of a name is replaced, which is enough for these two.
  const sites = ['Northlight', 'Northlight publishing'].map((name, at) => ({
    id: `site-${at + 1}`,
    name,
    // The first site is the studio's issue tracker.
    url: at === 0 ? trackerOf(world).address : `https://${name.toLowerCase().replace(' ', '-')}.example`,
  }))
  // The origin namespace is derived from the platform: atlassian becomes atlassian-accounts. The
  // route that deletes a link compares the request with this value.
  const link: Link = {
    linkedAt: world.time(),
    namespace,
    originNamespace: `${platformId}-accounts`,
    userId,
    isExpired: false,
    displayName,
    emailAddress,
    platformId,
    platformUserId: world.newId(`${platformId} user`),
    resources: { accessibleResources: sites, selectedResource: sites[0]! },
  }
  const links = linksOf(world)
  // Keeps at most one link for a member and platform. linkOf relies on that, because it takes the
  // first match.
  const known = links.findIndex((other) => other.userId === userId && other.platformId === platformId)
  // Linking again overwrites the old entry at its place, so the order of the list does not change.
  if (known === -1) links.push(link)
  else links[known] = link
  return link
}

export const linkedAccounts = defineService('linked-accounts', {
  [`GET ${users}/{userId}/platforms`]: (call) => {
    const { userId } = call.path
    // The comparison knows no exception for roles, so admins are refused as well.
    if (userId !== call.member.userId)
      refuse(403, errorCodes.forbidden, 'these are the accounts of another member')
    return cutPage(
      call,
      linksOf(call.world).filter((link) => link.userId === userId),
    )
  },
  [`POST ${mine}`]: (call) => {
    const { ticket } = bodyOf(call, record({ ticket: text }))
    // Any other text is accepted as a ticket. The check comes first so that a refused request
    // leaves an existing link as it was.
    if (ticket === '') refuse(400, errorCodes.validation, 'the ticket is missing')
    linkSampleAccount(call.world, call.member, call.path.platformId)
    return linkOf(call).resources
  },
  [`DELETE ${mine}`]: (call) => {
    const { data } = bodyOf(call, record({ data: record({ platformNamespace: text }) }))
    // An unknown platform is refused here. The next check then refuses a link whose origin
    // namespace differs from the one in the body.
    const link = linkOf(call)
    if (link.originNamespace !== data.platformNamespace)
      refuse(404, errorCodes.notFound, 'there is no such account')
    // linkOf returns an object out of this same list, so indexOf finds it. With a copy it would
    // yield -1, and splice would remove the last link instead.
    linksOf(call.world).splice(linksOf(call.world).indexOf(link), 1)
  },
  [`GET ${mine}/resources`]: (call) => linkOf(call).resources,
  [`PATCH ${mine}/resources`]: (call) => {
    // The left side is evaluated first, so a missing link is refused before the body is read. The
    // assignment changes the stored link, and the next GET returns the new selection.
    linkOf(call).resources = bodyOf(call, LinkAccountResourcesCodec)
  },
})

/**
 * This constant is defined after the service that uses it. That works because the handlers call it
 * only when a request arrives, after the module has loaded.
 */
const linkOf = ({ world, member, path }: Call<'platformId'>): Link =>
  existing(
    linksOf(world).find((link) => link.userId === member.userId && link.platformId === path.platformId),
    'linked account',
  )
