declare const styles: Readonly<
  Record<
    | 'dialogRoot'
    | 'dialogOverlay'
    | 'dialog'
    | 'dialogTransition-appear'
    | 'dialogTransition-appear-active'
    | 'dialogHeader'
    | 'title'
    | 'icon'
    | 'closeIcon'
    | 'dialogBody'
    | 'inputGroup'
    | 'dialogFooter'
    | 'warning'
    | 'change'
    | 'negative'
    | 'positive'
    | 'plainHeader'
    | 'unpadBody'
    | 'withLineSeparator',
    string
  >
>
export default styles
