/**
 * Types the tile class names, so that a misspelt one fails type checking.
 */
declare const styles: Readonly<
  Record<'tiles' | 'isAlone' | 'tile' | 'isTall' | 'name' | 'texts' | 'description', string>
>
export default styles
