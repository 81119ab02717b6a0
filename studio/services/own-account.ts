/** What members can do with their own accounts, with and without a session. */
import { list, optionalOrNull, record, text } from '../../shared/core/codec.ts'
import { bodyOf, errorCodes, onlyFor, openly, refuse, defineService } from '../http/service.ts'
import type { OpenCall } from '../http/service.ts'
import type { Member } from '../world/rows.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

const users = '/iam/v3/public/namespaces/{namespace}/users'
const myConfig = '/config/v2/namespaces/{namespace}/users/me/config'

/** The mailed codes for resetting a password, by mail address. */
export const resetCodesOf = perWorld(() => new Map<string, string>())

/** The pinned namespaces of each member. */
const pinnedOf = perWorld(() => new Map<string, string[] | null>())

/** Adds a studio to the bar of pinned studios. */
export function pinNamespace(world: World, { userId }: Member, namespace: string): void {
  const pinned = pinnedOf(world)
  // A member with no entry or with null starts from an empty list, so pinning harbor-works then
  // gives a list with that one name. The old array is copied and not changed. Pinning the same
  // namespace twice lists it twice.
  pinned.set(userId, [...(pinned.get(userId) ?? []), namespace])
}

const ConfigCodec = record({ config: record({ pinned_namespaces: optionalOrNull(list(text)) }) })

/**
 * The two reset functions are passed by name before their definitions. This needs function
 * declarations, which are hoisted; constants would not be ready yet when this call runs.
 */
export const ownAccount = defineService('own-account', {
  'GET /iam/v3/admin/users/me': ({ member }) => member,
  'POST /iam/v3/admin/namespaces/{namespace}/users/forgot': onlyFor(['admin'], sendResetCode),
  [`POST ${users}/forgot`]: openly(sendResetCode),
  [`POST ${users}/reset`]: openly(resetPassword),
  [`PUT ${users}/me/password`]: (call) => {
    // Checked first, so a refused password leaves the member marked as still having the default
    // one.
    refuseStolen(bodyOf(call, record({ newPassword: text })).newPassword)
    call.member.defaultPassword = false
  },
  [`POST ${users}/me/newPassword`]: (call) => {
    refuseStolen(bodyOf(call, record({ newPassword: text, languageTag: text })).newPassword)
    // This route works once per default password. The first request clears the flag and a second
    // one gets a 409, whereas the PUT route above can be repeated.
    if (!call.member.defaultPassword) refuse(409, errorCodes.conflict, 'the password was already changed')
    call.member.defaultPassword = false
  },
  [`PUT ${users}/me`]: (call) => {
    const { displayName } = bodyOf(call, record({ displayName: text, languageTag: text }))
    // Changes the member's row in the world and returns that row. The body must also contain a
    // languageTag, though only the name is kept.
    return Object.assign(call.member, { displayName })
  },
  [`POST ${users}/me/saveLastActiveTime`]: ({ member, world }) => {
    member.lastActiveAt = world.time()
  },

  [`GET ${myConfig}`]: ({ world, member }) => ({
    config: { pinned_namespaces: pinnedOf(world).get(member.userId) ?? null },
  }),
  [`POST ${myConfig}`]: (call) => {
    // Replaces the whole list instead of adding to it. A missing field is stored as null, the
    // value that the GET route also gives for members who never pinned anything.
    pinnedOf(call.world).set(call.member.userId, bodyOf(call, ConfigCodec).config.pinned_namespaces ?? null)
  },
})

function refuseStolen(newPassword: string): void {
  // Looks only at the beginning and ignores case: 'Password1' and '123456' are refused, while
  // 'my-password' passes.
  if (/^(?:password|qwerty|12345)/i.test(newPassword)) {
    refuse(400, errorCodes.stolenPassword, 'the password is known from a data leak')
  }
}

/** The reply is the same for unknown addresses. Otherwise anybody could find out who has an account. */
function sendResetCode(call: OpenCall): void {
  const { emailAddress } = bodyOf(call, record({ emailAddress: text }))
  const isKnown = call.world.members.some((member) => member.emailAddress === emailAddress)
  // A new code overwrites the earlier one for this address, so only the latest works. Unknown
  // addresses get no entry, and a reset for them fails like one with a wrong code.
  if (isKnown) resetCodesOf(call.world).set(emailAddress, call.world.newId('reset code').slice(0, 8))
}

function resetPassword(call: OpenCall): void {
  const { emailAddress, code } = bodyOf(call, record({ emailAddress: text, code: text, newPassword: text }))
  const codes = resetCodesOf(call.world)
  // Without an entry the lookup yields undefined, which differs from every text, so an address
  // without a code is refused as well.
  if (codes.get(emailAddress) !== code) refuse(400, errorCodes.wrongCode, 'the code is invalid')
  // Makes the code valid for a single reset.
  codes.delete(emailAddress)
}
