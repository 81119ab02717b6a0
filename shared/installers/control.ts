/** A control is an installed plain build. Its id identifies everything that is stored about the build. */
import { dictionary, nullable, optional, optionalOrNull, record, refine, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/** The id becomes part of file names, so it must not contain path separators. */
export const ControlIdCodec = refine(text, 'ControlId', (id) => !/[/\\:\0]/.test(id))

export const ControlCodec = record(
  {
    /** An absolute path. */
    appDirectory: text,
    controlId: text,
    /** Only set for DLC, which is installed in the folder of its parent. */
    parentControlId: optionalOrNull(text),
    /** The new path while the folder is being renamed. */
    renamedTo: optional(text),
  },
  'Control',
)
export type Control = TypeOf<typeof ControlCodec>

/** The control is null if it was removed. */
export const ControlMapCodec = record({ map: dictionary(nullable(ControlCodec)) }, 'ControlMap')
export type ControlMap = TypeOf<typeof ControlMapCodec>

export const ControlMapHelper = { default: (): ControlMap => ({ map: {} }) }
