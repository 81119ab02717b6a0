/** A circle around a point, as path data. */
export function circle(x: number, y: number, radius: number): string {
  return `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0 ${radius} ${radius} 0 1 0 ${-2 * radius} 0z`
}

/** A rectangle from its upper left corner, as path data. */
export function box(x: number, y: number, width: number, height: number, corner = 0): string {
  if (corner === 0) return `M${x} ${y}h${width}v${height}h${-width}z`
  const [across, down] = [width - 2 * corner, height - 2 * corner]
  const turn = (dx: number, dy: number) => `a${corner} ${corner} 0 0 1 ${dx} ${dy}`
  return [
    `M${x + corner} ${y}h${across}`,
    `${turn(corner, corner)}v${down}`,
    `${turn(-corner, corner)}h${-across}`,
    `${turn(-corner, -corner)}v${-down}`,
    `${turn(corner, -corner)}z`,
  ].join('')
}

/** The small solid dot of the family. */
export function dot(x: number, y: number): string {
  return circle(x, y, 1.125)
}
