declare const styles: Readonly<
  Record<
    | 'dropdown'
    | 'dropdownMenu'
    | 'top'
    | 'bottom'
    | 'right'
    | 'left'
    | 'fullStretch'
    | 'fitContent'
    | 'actionButton'
    | 'active'
    | 'iconDisabled'
    | 'dropdownItem'
    | 'clickable'
    | 'destructive'
    | 'header'
    | 'disabled'
    | 'textDisabled'
    | 'width150',
    string
  >
>
export default styles
