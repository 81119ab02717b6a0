/*
 * Describes the requests that list, send and accept invitations to namespaces and list the
 * namespaces already joined. Sending goes through an admin path; the others share the public
 * `EXTERNAL` path.
 */
import { anything } from '../../core/codec.ts'
import { operation } from '../operation/operation.ts'
import {
  InviteUserToNamespaceCodecResponseCodec,
  JoinedNamespaceResponseCodec,
  NamespaceInvatationListResponseCodec,
} from './records.ts'

const EXTERNAL = 'iam/v3/public/namespaces/{namespace}/external'

export const fetchNamespacesInvitationList = operation(
  `GET ${EXTERNAL}/invitations`,
  NamespaceInvatationListResponseCodec,
)

/**
 * The caller's `body` is sent unchanged and its type is `unknown`, so the compiler doesn't check
 * it. The tests pass a list of objects with `emailAddress` and `roleId`.
 */
export const inviteUserToJoinNamespace = operation(
  'POST iam/v3/admin/namespaces/{namespace}/external/users/invite',
  InviteUserToNamespaceCodecResponseCodec,
  { body: ({ body }: { body: unknown }) => body },
)

export const joinNamespaceInvitation = operation(
  `POST ${EXTERNAL}/invitations/{invitationId}/accept`,
  anything,
)

export const fetchJoinedNamespaceList = operation(`GET ${EXTERNAL}/namespaces`, JoinedNamespaceResponseCodec)
