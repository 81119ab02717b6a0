declare const styles: Readonly<
  Record<
    | 'window'
    | 'progress'
    | 'filled'
    | 'body'
    | 'wordmark'
    | 'state'
    | 'failed'
    | 'tryAgain'
    | 'more'
    | 'foot',
    string
  >
>
export default styles
