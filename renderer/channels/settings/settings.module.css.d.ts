/**
 * Lists the stylesheet's class names, so that a misspelt one fails the type check.
 */
declare const styles: Readonly<
  Record<
    | 'dialog'
    | 'body'
    | 'tabs'
    | 'content'
    | 'section'
    | 'head'
    | 'name'
    | 'text'
    | 'note'
    | 'line'
    | 'actions'
    | 'action'
    | 'destructive'
    | 'access'
    | 'revocation'
    | 'facts',
    string
  >
>
export default styles
