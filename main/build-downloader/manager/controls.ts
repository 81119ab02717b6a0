/** Knows all plain builds and their folders. A change is announced only after it is on disk. */
import type { Clock } from '../../../shared/core/clock.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import type { Control, ControlMap } from '../../../shared/installers/control.ts'
import { downloadLog } from '../log.ts'
import { saveControlMap } from '../stores/control-map.ts'
import type { DownloaderPaths } from '../stores/paths.ts'
import type { ManagerEvents } from './manager-events.ts'

const RETRY_MS = 5000

export interface Controls {
  getControl(controlId: string): Control | null
  listControls(): Control[]
  /** The DLC of a build. */
  childrenOf(controlId: string): Control[]
  /** False if it could not be saved yet, for example on a full disk. Saving is then retried. */
  saveControl(control: Control): Promise<boolean>
  /** The same for an intermediate step of a change. Publishes no event. */
  noteControl(control: Control): Promise<boolean>
  /** Forgets a control and its DLC, but keeps the files. */
  removeControl(controlId: string): Promise<void>
}

interface ControlsOptions {
  paths: DownloaderPaths
  controlMap: ControlMap
  events: Pick<ManagerEvents, 'control'>
  clock: Clock
}

export function makeControls({ paths, controlMap, events, clock }: ControlsOptions): Controls {
  const known = Object.values(controlMap.map).filter((control) => control !== null)
  const controls = new Map(known.map((control) => [control.controlId, control]))
  // Saves one after the other, so that neither the file nor its backup ends with older content.
  const saveInTurn = inTurn()
  let stopRetry = () => {}

  const sync = () =>
    saveInTurn(async () => {
      stopRetry()
      const { error } = await saveControlMap(paths, { map: Object.fromEntries(controls) })
      if (!error) return true
      downloadLog.error('sync', { error })
      stopRetry = clock.after(RETRY_MS, () => void sync())
      return false
    })

  const childrenOf = (controlId: string) =>
    [...controls.values()].filter((control) => control.parentControlId === controlId)

  function noteControl(control: Control): Promise<boolean> {
    controls.set(control.controlId, control)
    return sync()
  }

  async function removeControl(controlId: string): Promise<void> {
    const control = controls.get(controlId)
    if (!control) return
    for (const child of childrenOf(controlId)) void removeControl(child.controlId)
    controls.delete(controlId)
    await sync()
    events.control.emit('delete', { controlId, control })
  }

  return {
    getControl: (controlId) => controls.get(controlId) ?? null,
    listControls: () => [...controls.values()],
    childrenOf,
    noteControl,
    removeControl,
    async saveControl(control) {
      const isSaved = await noteControl(control)
      events.control.emit('set', { controlId: control.controlId, control })
      return isSaved
    },
  }
}
