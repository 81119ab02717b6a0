/** The member's linked accounts on outside platforms, mostly issue trackers. */
import { boolean, list, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

export const THIRD_PARTY_PLATFORM_ID = Enum(
  'atlassian',
  'jiraserver',
  'externalvantor',
  'nimbrel',
  'google',
  'azuresaml',
  'okta',
)

/** The names under which platforms are shown. */
export const LINKED_ACCOUNT_NAME = { atlassian: 'JIRA', tarvex: 'Tarvex' } as const

export const LinkedAccountCodec = record(
  {
    linkedAt: text,
    namespace: text,
    /** The namespace of the platform account. Pass it to `unlinkAccount` as `platformNamespace`. */
    originNamespace: text,
    userId: text,
    /** The member has to link the account again. */
    isExpired: boolean,
    displayName: optional(text),
    emailAddress: optional(text),
    platformId: optional(text),
    platformUserId: optional(text),
  },
  'LinkedAccount',
)
export type LinkedAccount = TypeOf<typeof LinkedAccountCodec>

export const LinkedAccountListResponseCodec = ResponseBodyWithPagination(list(LinkedAccountCodec))

/** A site on the platform that the account has access to. */
export const ResourceCode = record({ id: text, name: text, url: text }, 'Resource')
export type Resource = TypeOf<typeof ResourceCode>

export const LinkAccountResourcesCodec = record(
  { accessibleResources: list(ResourceCode), selectedResource: ResourceCode },
  'LinkAccountResources',
)
export type LinkAccountResources = TypeOf<typeof LinkAccountResourcesCodec>
