/**
 * Types the class names of the dialog stylesheet; those with hyphens need bracket access.
 */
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
    | 'negative',
    string
  >
>
export default styles
