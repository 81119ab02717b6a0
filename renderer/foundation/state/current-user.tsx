import { createContext, use } from 'react'
import type { ReactNode } from 'react'

import type { User } from '../../../shared/api/users/records.ts'
import { useAppState } from './app-state-context.ts'
import { useForgetMemberOnSignOut } from './atoms/member-atoms.ts'

function makeBorrowable<Value>() {
  const Context = createContext<Value | null>(null)
  return { Context, useBorrowFromContext: (): Value | null => use(Context) }
}

/** The member's record, or null until it is known. */
export const CurrentUser = makeBorrowable<User>()

/** Null while nobody is signed in. */
export const CurrentNamespace = makeBorrowable<string>()

export function CurrentUserNamespaceProvider({ children }: { children: ReactNode }) {
  const { user, session } = useAppState().app
  useForgetMemberOnSignOut()
  return (
    <CurrentUser.Context value={user}>
      <CurrentNamespace.Context value={session?.namespace ?? null}>{children}</CurrentNamespace.Context>
    </CurrentUser.Context>
  )
}
