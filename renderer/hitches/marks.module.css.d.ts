declare const styles: Readonly<
  Record<
    | 'thread'
    | 'GameThread'
    | 'RenderThread'
    | 'GPU'
    | 'critical'
    | 'warning'
    | 'normal'
    | 'time'
    | 'unit'
    | 'unknown'
    | 'id'
    | 'chip',
    string
  >
>
export default styles
