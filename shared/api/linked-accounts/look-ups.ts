/*
 * Answers questions about linked accounts from a list that the caller has already fetched. The
 * connection check builds on `getLinkedAccount`, while the expiry check does its own search and
 * also accepts a list that isn't there yet.
 */
import type { LinkedAccount } from './records.ts'

/** An empty `platformId` never matches, although some accounts have none. */
export const getLinkedAccount = (
  platformId: string,
  accounts: readonly LinkedAccount[],
): LinkedAccount | undefined =>
  accounts.find((account) => account.platformId && account.platformId === platformId)

export const isAccountConnected = (platformId: string, accounts: readonly LinkedAccount[]): boolean =>
  getLinkedAccount(platformId, accounts) !== undefined

/**
 * False also means that the list or the account is missing, so it doesn't prove that a usable
 * account is linked; `isAccountConnected` tells that. The comparison has no guard for an empty
 * `platformId`, so going through `getLinkedAccount` instead would change the result for such
 * accounts.
 */
export const isPlatformTokenExpired = (
  platformId: string,
  accounts: readonly LinkedAccount[] | null | undefined,
): boolean => accounts?.find((account) => account.platformId === platformId)?.isExpired ?? false
