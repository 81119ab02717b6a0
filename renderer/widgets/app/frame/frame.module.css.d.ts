/**
 * Types the class names shared by the frames and the window buttons.
 */
declare const styles: Readonly<
  Record<
    | 'frame'
    | 'titleBar'
    | 'title'
    | 'titleBarButtons'
    | 'titleBarIcon'
    | 'close'
    | 'minimizeToTrayIcon'
    | 'content'
    | 'frameless'
    | 'previewSign',
    string
  >
>
export default styles
