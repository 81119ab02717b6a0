/**
 * Types the class names of the stylesheet, so a misspelt lookup does not compile.
 */
declare const styles: Readonly<
  Record<
    | 'container'
    | 'section'
    | 'errorContent'
    | 'errorContentNoData'
    | 'content'
    | 'title'
    | 'message'
    | 'refreshButton'
    | 'imgNoData',
    string
  >
>
export default styles
