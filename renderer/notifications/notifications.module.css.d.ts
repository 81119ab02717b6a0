declare const styles: Readonly<
  Record<
    | 'place'
    | 'isQuiet'
    | 'panel'
    | 'head'
    | 'tabs'
    | 'tabHead'
    | 'tabContent'
    | 'list'
    | 'card'
    | 'mark'
    | 'isPlaytest'
    | 'told'
    | 'status'
    | 'link'
    | 'actions'
    | 'loading'
    | 'end'
    | 'result'
    | 'resultHead'
    | 'devkit'
    | 'success'
    | 'failed',
    string
  >
>
export default styles
