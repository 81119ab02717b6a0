/**
 * Types the class names of the icon style sheet as strings.
 */
declare const styles: Readonly<
  Record<
    'icon' | 'green' | 'red' | 'grey' | 'highlight' | 'yellow' | 'right' | 'left' | 'up' | 'down',
    string
  >
>
export default styles
