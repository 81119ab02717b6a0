/**
 * Types the timeline's class names; markers look up theirs by bottleneck value.
 */
declare const styles: Readonly<
  Record<
    | 'timeline'
    | 'strip'
    | 'marker'
    | 'GameThread'
    | 'RenderThread'
    | 'GPU'
    | 'active'
    | 'none'
    | 'crash'
    | 'ticks'
    | 'summary',
    string
  >
>
export default styles
