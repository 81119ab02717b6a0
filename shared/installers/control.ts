/** A control is one installed plain build: its folder and the id under which everything about it is kept. */
import { dictionary, nullable, optional, optionalOrNull, record, refine, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/** Names the files about a control, so a request may not bring one that leads elsewhere. */
export const ControlIdCodec = refine(text, 'ControlId', (id) => !/[/\\:\0]/.test(id))

export const ControlCodec = record(
  {
    /** Absolute. */
    appDirectory: text,
    controlId: text,
    /** Set on a DLC child only, which lies in its parent's folder. */
    parentControlId: optionalOrNull(text),
    /** While its folder is being renamed: the new path. */
    renamedTo: optional(text),
  },
  'Control',
)
export type Control = TypeOf<typeof ControlCodec>

/** A null stands for a control that was removed. */
export const ControlMapCodec = record({ map: dictionary(nullable(ControlCodec)) }, 'ControlMap')
export type ControlMap = TypeOf<typeof ControlMapCodec>

export const ControlMapHelper = { default: (): ControlMap => ({ map: {} }) }
