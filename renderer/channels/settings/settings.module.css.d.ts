declare const styles: Readonly<
  Record<
    | 'dialog'
    | 'section'
    | 'head'
    | 'name'
    | 'text'
    | 'note'
    | 'line'
    | 'actions'
    | 'destructive'
    | 'access'
    | 'facts',
    string
  >
>
export default styles
