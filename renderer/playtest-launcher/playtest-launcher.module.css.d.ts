declare const styles: Readonly<
  Record<
    | 'dialog'
    | 'loading'
    | 'step'
    | 'mark'
    | 'passed'
    | 'failed'
    | 'output'
    | 'row'
    | 'command'
    | 'abnormal'
    | 'silence',
    string
  >
>
export default styles
