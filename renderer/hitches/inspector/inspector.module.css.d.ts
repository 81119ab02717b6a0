/**
 * Types the inspector's class names; `GameThread`, `RenderThread` and `GPU` are looked up by
 * bottleneck value.
 */
declare const styles: Readonly<
  Record<
    | 'inspector'
    | 'sections'
    | 'section'
    | 'title'
    | 'picture'
    | 'isComing'
    | 'bar'
    | 'line'
    | 'link'
    | 'context'
    | 'isWide'
    | 'code'
    | 'copy'
    | 'insight'
    | 'GameThread'
    | 'RenderThread'
    | 'GPU',
    string
  >
>
export default styles
