/**
 * Types the class names that the accordion's shell and items use.
 */
declare const styles: Readonly<
  Record<
    'shell' | 'item' | 'header' | 'clickable' | 'content' | 'caret' | 'dimmed' | 'body' | 'inner' | 'open',
    string
  >
>
export default styles
