import { list, text } from '../../shared/core/codec.ts'
import { keptHere } from '../foundation/hooks/hooks.ts'

const removedNews = keptHere('whatsNewRemoved', list(text), [])

/** The ids of dismissed news. */
const getRemovedWhatsNew = removedNews.get

const setRemovedWhatsNew = (ids: readonly string[]): void => removedNews.set([...removedNews.get(), ...ids])

export const whatsNewHelper = { getRemovedWhatsNew, setRemovedWhatsNew }
