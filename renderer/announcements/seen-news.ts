import { decodeJson, list, text } from '../../shared/core/codec.ts'

const WHATS_NEW_REMOVED_LOCAL_STORAGE_KEY = 'whatsNewRemoved'

/** The ids of the news that the member has dismissed. */
const getRemovedWhatsNew = (): string[] =>
  decodeJson(list(text), localStorage.getItem(WHATS_NEW_REMOVED_LOCAL_STORAGE_KEY) ?? '') ?? []

const setRemovedWhatsNew = (ids: readonly string[]): void =>
  localStorage.setItem(WHATS_NEW_REMOVED_LOCAL_STORAGE_KEY, JSON.stringify([...getRemovedWhatsNew(), ...ids]))

export const whatsNewHelper = { getRemovedWhatsNew, setRemovedWhatsNew }
