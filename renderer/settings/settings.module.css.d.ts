declare const styles: Readonly<
  Record<
    | 'dialog'
    | 'sidebar'
    | 'entry'
    | 'isOpen'
    | 'updateSign'
    | 'tab'
    | 'head'
    | 'content'
    | 'sentence'
    | 'asWritten'
    | 'side'
    | 'version'
    | 'belowVersion'
    | 'link'
    | 'warning',
    string
  >
>
export default styles
