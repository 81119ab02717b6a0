/**
 * Types the class names for a badge's shape, size and colour.
 */
declare const styles: Readonly<
  Record<
    'badge' | 'xs' | 'normalCase' | 'base' | 'green' | 'yellow' | 'orange' | 'red' | 'blue' | 'deepBlue',
    string
  >
>
export default styles
