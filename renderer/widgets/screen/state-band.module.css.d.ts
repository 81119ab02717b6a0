/**
 * Types the class names, including every `colour` value used as a key.
 */
declare const styles: Readonly<
  Record<
    | 'band'
    | 'base'
    | 'blue'
    | 'yellow'
    | 'green'
    | 'isTall'
    | 'top'
    | 'right'
    | 'foot'
    | 'isLoading'
    | 'dots',
    string
  >
>
export default styles
