import type { RendererMainScopeEnum } from '../../../shared/frame/logs.ts'

/** In the order in which they are tried. Null means a file named after the whole scope. */
const FILES: Record<keyof typeof RendererMainScopeEnum, string | null> = {
  RENDERER: 'renderer.log',
  USER_TRACKER: 'user-tracker.log',
  NETWORK_ERROR: 'network-error.log',
  FETCH_LONG: 'long-fetch.log',
  BLANK_CARD: 'blank-card.log',
  AUTO_UPDATE_BUILD: null,
  PLAYING_BUILD: null,
  ASSISTANT: 'ai-assistant.log',
}

/** Letters, digits and a few marks: nothing that could name a folder or a device. */
export const isPlainFileName = (name: string): boolean =>
  name.length <= 200 && /^[\p{L}\p{N}_-][\p{L}\p{N}_. ()-]*$/u.test(name) && !name.includes('..')

/** The log file of an entry, by the first name that its scope holds in square brackets. */
export function chooseLogFile(scope: string): string {
  const found = Object.entries(FILES).find(([name]) => scope.includes(`[${name}]`))
  if (!found) return 'main.log'
  const [name, file] = found
  if (file) return file
  const named = scope.replace('[', '').replace(']', '').toLowerCase()
  return `${isPlainFileName(named) ? named : name.toLowerCase()}.log`
}
