declare const styles: Readonly<
  Record<
    | 'missingSymbols'
    | 'kind'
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
