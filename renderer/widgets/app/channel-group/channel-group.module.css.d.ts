declare const styles: Readonly<
  Record<
    | 'shell'
    | 'list'
    | 'item'
    | 'itemTexts'
    | 'itemTitle'
    | 'channelName'
    | 'avatar'
    | 'user'
    | 'userName'
    | 'totalSelected'
    | 'roleBadge'
    | 'powerUser'
    | 'actions'
    | 'addGroup'
    | 'textButton'
    | 'section'
    | 'iconButton'
    | 'deleteButton'
    | 'search'
    | 'searchIcon'
    | 'stackedBody',
    string
  >
>
export default styles
