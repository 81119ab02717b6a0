/**
 * Types the class names that the alert components read from their stylesheet, so a misspelt name
 * fails type checking.
 */
declare const styles: Readonly<
  Record<
    | 'alertContainer'
    | 'leftPad'
    | 'smallPad'
    | 'iconSection'
    | 'iconContainer'
    | 'textSection'
    | 'alertText'
    | 'title'
    | 'content'
    | 'closeButtonSection'
    | 'closeButton'
    | 'green'
    | 'yellow'
    | 'red'
    | 'blue'
    | 'icon'
    | 'bordered',
    string
  >
>
export default styles
