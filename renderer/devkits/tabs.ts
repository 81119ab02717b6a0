import { platforms } from './platforms.ts'

export const tabs = platforms.flatMap(({ tab }) => tab ?? [])
export const firstTab = tabs[0]!
