/** Access to other studios' namespaces: the member's invitations and the namespaces already joined. */
import { list, nameOf, nullable, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'

export const NamespaceInvitationStatus = Enum('PENDING', 'ACCEPTED', 'DECLINED')

/** An invitation to a namespace. */
export const NamespaceCodec = record(
  {
    id: text,
    /** The id of the invited member. */
    userId: text,
    /** The member's home namespace. */
    originNamespace: text,
    /** The namespace that the member is invited to. */
    externalNamespace: text,
    invitedBy: text,
    status: nameOf(NamespaceInvitationStatus),
    created_at: text,
    updated_at: text,
    deleted_at: nullable(text),
  },
  'Namespace',
)
export type Namespace = TypeOf<typeof NamespaceCodec>

export const NamespaceInvatationListResponseCodec = record(
  { data: list(NamespaceCodec) },
  'NamespaceInvatationListResponse',
)

export const InviteUserToNamespaceCodecResponseCodec = list(
  record(
    { userId: text, name: text, email: text, namespace: text, roles: list(text) },
    'InviteUserToNamespace',
  ),
)

export const JoinedNamespaceCodec = text
export const JoinedNamespaceResponseCodec = record(
  { data: list(JoinedNamespaceCodec) },
  'JoinedNamespaceResponse',
)
