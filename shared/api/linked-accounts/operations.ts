/*
 * Describes the requests that link and unlink accounts on outside platforms and choose the site to
 * work with. Linking replies with the accessible sites and the selected one.
 * `setLinkAccountResources` takes the same two fields, so a caller can send that reply back with
 * another selection.
 */
import { anything } from '../../core/codec.ts'
import { operation } from '../operation/operation.ts'
import { LinkAccountResourcesCodec, LinkedAccountListResponseCodec } from './records.ts'
import type { LinkAccountResources } from './records.ts'

const USERS = 'iam/v3/public/namespaces/{namespace}/users'
const MY_PLATFORM = `${USERS}/me/platforms/{platformId}`

/** `ticket` is the code that the platform returned after sign-in. */
export const linkAccount = operation(`POST ${MY_PLATFORM}`, LinkAccountResourcesCodec, {
  // `URLSearchParams` makes the body a form and escapes the ticket: "a&b=c" is sent as
  // `ticket=a%26b%3Dc` and can't split into two fields. With the signal set to "none", a caller's
  // abort doesn't reach this request.
  body: ({ ticket }: { ticket: string }) => new URLSearchParams({ ticket }),
  signal: 'none',
})

/** Selects the site of the platform that the hub works with. */
export const setLinkAccountResources = operation(`PATCH ${MY_PLATFORM}/resources`, anything, {
  // Builds a new object from the two fields, which keeps `namespace` and `platformId` out of the
  // body.
  body: ({ selectedResource, accessibleResources }: LinkAccountResources) => ({
    selectedResource,
    accessibleResources,
  }),
  signal: 'none',
})

export const fetchLinkedAccountResources = operation(
  `GET ${MY_PLATFORM}/resources`,
  LinkAccountResourcesCodec,
)

/**
 * Names the member by `userId`, where the other requests say `me`, so the id must be among the
 * arguments.
 */
export const fetchLinkedAccountList = operation(
  `GET ${USERS}/{userId}/platforms`,
  LinkedAccountListResponseCodec,
)

export const unlinkAccount = operation(`DELETE ${MY_PLATFORM}`, anything, {
  body: ({ platformNamespace }: { platformNamespace: string }) => ({ data: { platformNamespace } }),
})
