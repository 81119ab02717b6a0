declare const styles: Readonly<
  Record<
    | 'head'
    | 'facts'
    | 'narrows'
    | 'versions'
    | 'failedPage'
    | 'body'
    | 'sidebar'
    | 'sidebarHead'
    | 'none'
    | 'dates'
    | 'isQuiet'
    | 'events'
    | 'item'
    | 'isOpen'
    | 'event',
    string
  >
>
export default styles
