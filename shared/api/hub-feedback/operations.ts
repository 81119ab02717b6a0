import { operation, unread } from '../operation/operation.ts'

export interface HubFeedback {
  display_name: string
  email: string
  message: string
}

/** Sends the member's feedback about the hub itself. */
export const postFeedback = operation('POST notification/namespaces/{namespace}/feedback', unread, {
  body: ({ display_name, email, message }: HubFeedback) => ({ display_name, email, message }),
})
