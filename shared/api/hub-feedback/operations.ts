import { operation, unread } from '../operation/operation.ts'

export interface HubFeedback {
  display_name: string
  email: string
  message: string
}

/** What the member thinks of the hub itself. */
export const postFeedback = operation('POST notification/namespaces/{namespace}/feedback', unread, {
  body: ({ display_name, email, message }: HubFeedback) => ({ display_name, email, message }),
})
