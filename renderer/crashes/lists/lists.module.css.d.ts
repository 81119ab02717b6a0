declare const styles: Readonly<
  Record<
    | 'limit'
    | 'narrows'
    | 'count'
    | 'options'
    | 'quiet'
    | 'fades'
    | 'resolved'
    | 'done'
    | 'platform'
    | 'analyze',
    string
  >
>
export default styles
