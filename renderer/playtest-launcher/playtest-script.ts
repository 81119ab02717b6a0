/** Runs the script of a track: one program per line, one after another and without a shell. */
import type { ScriptLineEnd, ScriptLineRequest } from '../../shared/playtest-scripts/channels.ts'
import { playtestScriptProxy } from '../foundation/proxies/proxies.ts'
import { PlaytestLaunchStateTag } from './launch-state.ts'
import type { StepState } from './launch-state.ts'
import { appendOutput } from './output-rows.ts'
import type { OutputRow } from './output-rows.ts'

export interface ScriptLine {
  /** The program and its arguments. */
  tokens: readonly string[]
  /**
   * The line as the studio wrote it. Only this text may be shown, since the tokens may contain the member's access
   * token.
   */
  original: string
}

export type InjectableVariables = Readonly<Record<string, string>>

const CONTINUATION = /\\[ \t\r\f\v]*\n/g
/** Quotes keep spaces within a word, and may begin anywhere in it. An unclosed quote is an ordinary character. */
const WORD = /(?:"[^"]*"|'[^']*'|\S)+/g
const QUOTED = /"([^"]*)"|'([^']*)'/g

const withoutQuotes = (word: string): string =>
  word.replace(QUOTED, (_quoted, double?: string, single?: string) => double ?? single ?? '')

/** Only spaces and quotes are special. Characters such as "#", "|" and "\" are ordinary parts of the arguments. */
const splitWords = (line: string): string[] => (line.match(WORD) ?? []).map(withoutQuotes)

function tokenize(script: string): ScriptLine[] {
  const lines = script.replace(CONTINUATION, ' ').split('\n')
  const written = lines.map((line) => line.trim()).filter((line) => line !== '')
  return written.map((original) => ({ tokens: splitWords(original), original }))
}

/** Replaces only the first `${name}` of each name in a word. Inserted values are not expanded again. */
function inject(word: string, variables: InjectableVariables): string {
  const done = new Set<string>()
  return word.replace(/\$\{(\w+)\}/g, (written, name: string) => {
    if (done.has(name) || !Object.hasOwn(variables, name)) return written
    done.add(name)
    return variables[name]!
  })
}

const replaceVariables = (lines: readonly ScriptLine[], variables: InjectableVariables): ScriptLine[] =>
  lines.map(({ tokens, original }) => ({ tokens: tokens.map((word) => inject(word, variables)), original }))

interface ExecutorParam {
  launchId: string
  scriptTokens: readonly ScriptLine[]
  abortSignal: AbortSignal
  onChange(): void
}

interface Run {
  folder: string
  injectedVariables: InjectableVariables
}

/** Never rejects, because the launch must reach its end: until then its dialog can't be closed. */
const runLine = (request: ScriptLineRequest): Promise<ScriptLineEnd> =>
  playtestScriptProxy.runLine(request).catch((error: unknown) => ({ out: String(error), exitCode: null }))

/** Many programs print their arguments, and those may contain the token. */
const hideToken = (out: string, { NIMBREL_HUB_TOKEN: token }: InjectableVariables): string =>
  token ? out.replaceAll(token, '${NIMBREL_HUB_TOKEN}') : out

function makeExecutor({ launchId, scriptTokens, abortSignal, onChange }: ExecutorParam) {
  const log: OutputRow[] = []
  let state: StepState = { t: PlaytestLaunchStateTag.notStarted, log }
  let running: Promise<void> | null = null

  function change(next: Omit<StepState, 'log'>): void {
    state = { ...next, log }
    onChange()
  }

  async function run({ folder, injectedVariables }: Run): Promise<void> {
    change({ t: PlaytestLaunchStateTag.executing })
    const abort = () => void playtestScriptProxy.abortLine(launchId)
    abortSignal.addEventListener('abort', abort)
    let exitCode: number | null = null
    for (const { tokens, original } of replaceVariables(scriptTokens, injectedVariables)) {
      if (abortSignal.aborted) break
      const end = await runLine({ launchId, words: [...tokens], folder })
      exitCode = end.exitCode
      log.push({ text: original, look: 'command' })
      appendOutput(log, hideToken(end.out, injectedVariables), exitCode ? 'abnormal' : undefined)
      onChange()
      if (exitCode !== 0) break
    }
    abortSignal.removeEventListener('abort', abort)
    const t = abortSignal.aborted ? PlaytestLaunchStateTag.aborted : PlaytestLaunchStateTag.finished
    change({ t, exitCode })
  }

  return {
    getState: () => state,
    /** Runs the script once, even if it is called again. */
    execute: (how: Run): Promise<void> => (running ??= run(how)),
  }
}

export const PlaytestScript = { tokenize, replaceVariables, Executor: { make: makeExecutor } }
