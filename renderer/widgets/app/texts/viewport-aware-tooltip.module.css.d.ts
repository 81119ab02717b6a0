declare const styles: Readonly<
  Record<
    | 'root'
    | 'tooltipContainer'
    | 'tooltip'
    | 'caretContainer'
    | 'visible'
    | 'caret'
    | 'top'
    | 'topLeft'
    | 'bottom'
    | 'left'
    | 'right'
    | 'white',
    string
  >
>
export default styles
