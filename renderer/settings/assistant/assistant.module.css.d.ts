declare const styles: Readonly<
  Record<
    | 'dialog'
    | 'servers'
    | 'server'
    | 'DISCONNECTED'
    | 'CONNECTED'
    | 'ERROR'
    | 'CONNECTING'
    | 'RECONNECTING'
    | 'head'
    | 'texts'
    | 'state'
    | 'message'
    | 'actions'
    | 'divider'
    | 'delete'
    | 'details'
    | 'isOpen'
    | 'variables'
    | 'headers'
    | 'header',
    string
  >
>
export default styles
