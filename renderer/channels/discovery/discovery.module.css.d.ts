/**
 * Lists the class names that TypeScript accepts on the imported styles object; each gives a
 * string.
 */
declare const styles: Readonly<
  Record<
    | 'filters'
    | 'showSubscribed'
    | 'frame'
    | 'list'
    | 'grid'
    | 'card'
    | 'isJoined'
    | 'body'
    | 'head'
    | 'name'
    | 'description'
    | 'times'
    | 'time'
    | 'platforms'
    | 'foot'
    | 'join'
    | 'isArchived',
    string
  >
>
export default styles
