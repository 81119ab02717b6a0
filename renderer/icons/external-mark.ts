import { shapesOf, type Drawing, type Shape } from './picture.tsx'

const besideTheMark = 'M0 0h24v11.5H11.5V24H0z'

/** Replaces the lower right corner with a small arrow, which means that the link leaves the hub. */
export function withExternalMark(drawing: Drawing): readonly Shape[] {
  return [
    ...shapesOf(drawing).map((shape) => ({ ...shape, frame: besideTheMark })),
    { line: 'M14.5 20.5l6-6M15.5 14.5h5v5', weight: 2, paint: 'white' },
  ]
}
