/**
 * Types the class names of the help menu's stylesheet.
 */
declare const styles: Readonly<
  Record<'button' | 'held' | 'place' | 'panel' | 'head' | 'entries' | 'foot', string>
>
export default styles
