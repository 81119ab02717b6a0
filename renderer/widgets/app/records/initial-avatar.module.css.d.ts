/**
 * Types the class names for an avatar's shape, its three sizes and its colours.
 */
declare const styles: Readonly<
  Record<
    | 'avatar'
    | 'circle'
    | 'sm'
    | 'md'
    | 'lg'
    | 'red'
    | 'blue'
    | 'green'
    | 'yellow'
    | 'indigo'
    | 'purple'
    | 'pink'
    | 'gray',
    string
  >
>
export default styles
