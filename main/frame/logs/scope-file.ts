import type { RendererMainScopeEnum } from '../../../shared/frame/logs.ts'

/** Tried in this order. Null means a file that is named after the whole scope. */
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

/** Allows letters, digits and a few marks, but nothing that could lead to another folder or drive. */
export const isPlainFileName = (name: string): boolean =>
  name.length <= 200 && /^[\p{L}\p{N}_-][\p{L}\p{N}_. ()-]*$/u.test(name) && !name.includes('..')

/** Chooses the log file by the first known name that the scope contains in square brackets. */
export function chooseLogFile(scope: string): string {
  const found = Object.entries(FILES).find(([name]) => scope.includes(`[${name}]`))
  if (!found) return 'main.log'
  const [name, file] = found
  if (file) return file
  const named = scope.replace('[', '').replace(']', '').toLowerCase()
  return `${isPlainFileName(named) ? named : name.toLowerCase()}.log`
}
