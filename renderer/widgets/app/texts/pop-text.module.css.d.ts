declare const styles: Readonly<
  Record<
    | 'popTextRoot'
    | 'container'
    | 'preview'
    | 'previewContent'
    | 'oneLineText'
    | 'overflowing'
    | 'ellipsis'
    | 'fullContent'
    | 'nimbrelDefault',
    string
  >
>
export default styles
