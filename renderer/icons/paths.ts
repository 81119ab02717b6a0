/** Path data of a circle. */
export function circle(x: number, y: number, radius: number): string {
  return `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0 ${radius} ${radius} 0 1 0 ${-2 * radius} 0z`
}

/** Path data of a rectangle. `x` and `y` are its upper left corner, `corner` is the radius of its corners. */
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

/** Path data of the small dot that many icons share. */
export function dot(x: number, y: number): string {
  return circle(x, y, 1.125)
}
