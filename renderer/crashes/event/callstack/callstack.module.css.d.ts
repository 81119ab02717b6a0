declare const styles: Readonly<
  Record<
    | 'missingSymbols'
    | 'tools'
    | 'search'
    | 'toolsTitle'
    | 'message'
    | 'frames'
    | 'frame'
    | 'isIgnored'
    | 'number',
    string
  >
>
export default styles
