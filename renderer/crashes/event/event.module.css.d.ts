declare const styles: Readonly<
  Record<
    | 'head'
    | 'tabs'
    | 'reading'
    | 'download'
    | 'pane'
    | 'outsideLink'
    | 'video'
    | 'longText'
    | 'log'
    | 'logTools'
    | 'search'
    | 'line'
    | 'isCurrent'
    | 'recorder'
    | 'hint'
    | 'modules'
    | 'module'
    | 'address'
    | 'path'
    | 'wholeText'
    | 'downloadWord',
    string
  >
>
export default styles
