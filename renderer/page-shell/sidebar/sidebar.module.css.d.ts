declare const styles: Readonly<
  Record<
    | 'sidebar'
    | 'ofPage'
    | 'handle'
    | 'resizing'
    | 'item'
    | 'low'
    | 'selected'
    | 'mark'
    | 'menuGroup'
    | 'heading'
    | 'collapse'
    | 'collapseToggle'
    | 'closed'
    | 'count'
    | 'content'
    | 'highlighted'
    | 'groupName'
    | 'divider',
    string
  >
>
export default styles
