import { useEffect, useReducer, useState } from 'react'

import { Section } from '../gallery/sheet.tsx'
import { DialogRootElement } from '../widgets/screen/screen.ts'
import { Stage } from '../widgets/stage.tsx'
import type { PlaytestState, StepState } from './launch-state.ts'
import { PlaytestLaunchDialogExecution, PlaytestLaunchDialogShell } from './launch-view.tsx'
import { appendOutput } from './output-rows.ts'
import type { OutputRow } from './output-rows.ts'

const waiting: StepState = { t: 'notStarted', log: [] }

function said(command: string, out: string, look?: OutputRow['look']): OutputRow[] {
  const rows: OutputRow[] = [{ text: command, look: 'command' }]
  appendOutput(rows, out, look)
  return rows
}

const prepared: StepState = {
  t: 'finished',
  exitCode: 0,
  log: [
    ...said(
      './tools/prepare --game ${NIMBREL_GAME_ID} --into "${NIMBREL_GAME_ROOT_DIRECTORY}/Saved"',
      '3 files\n',
    ),
    ...said('./tools/seed-saves --chapter 2', 'Night ferry, first hour\nready\n'),
  ],
}
const failed: StepState = {
  t: 'finished',
  exitCode: 2,
  log: said('./tools/collect --session ${NIMBREL_SESSION_ID}', 'No session was found\n', 'abnormal'),
}
const played: StepState = { t: 'finished', exitCode: 0, log: [] }

const states: Record<string, PlaytestState> = {
  'Before the game': { preScript: { t: 'executing', log: prepared.log }, game: waiting, postScript: waiting },
  'A script has failed': { preScript: prepared, game: played, postScript: failed },
  'The game could not be started': { preScript: null, game: { t: 'crashed', log: [] }, postScript: null },
}

const nothing = () => {}

function Shown({ state, isAborted = false }: { state: PlaytestState; isAborted?: boolean }) {
  return (
    <Stage height={440}>
      {(element) => (
        <DialogRootElement.Provide value={element}>
          <PlaytestLaunchDialogShell>
            <PlaytestLaunchDialogExecution
              state={state}
              isAborted={isAborted}
              onAbort={nothing}
              onClose={nothing}
            />
          </PlaytestLaunchDialogShell>
        </DialogRootElement.Provide>
      )}
    </Stage>
  )
}

const LINES_EACH_FRAME = 500

/** Prints 100,000 lines in about three seconds. */
function TalkativeGame() {
  const [log] = useState<OutputRow[]>([])
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    let frame = 0
    const print = () => {
      for (let line = 0; line < LINES_EACH_FRAME; line++) {
        appendOutput(log, `[${log.length}] LogStreaming: harbour_${line}.pak took ${line % 17} ms\n`)
      }
      redraw()
      if (log.length < 100_000) frame = requestAnimationFrame(print)
    }
    frame = requestAnimationFrame(print)
    return () => cancelAnimationFrame(frame)
  }, [log])
  return <Shown state={{ preScript: prepared, game: { t: 'executing', log }, postScript: waiting }} />
}

export default function PlaytestLauncherPage() {
  return (
    <>
      {Object.entries(states).map(([title, state]) => (
        <Section key={title} title={title}>
          <Shown state={state} />
        </Section>
      ))}
      <Section title="Aborted">
        <Shown state={{ preScript: null, game: { t: 'executing', log: [] }, postScript: null }} isAborted />
      </Section>
      <Section title="A game that prints a lot">
        <TalkativeGame />
      </Section>
    </>
  )
}
