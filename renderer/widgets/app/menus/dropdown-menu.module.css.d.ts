/**
 * Types the class names of the menu's style sheet. The compiler does not compare the two, so
 * change them together.
 */
declare const styles: Readonly<
  Record<
    | 'dropdown'
    | 'dropdownMenu'
    | 'top'
    | 'right'
    | 'bottom'
    | 'left'
    | 'fullStretch'
    | 'fitContent'
    | 'actionButton'
    | 'active'
    | 'iconDisabled'
    | 'dropdownItem'
    | 'clickable'
    | 'destructive'
    | 'textDisabled'
    | 'width150',
    string
  >
>
export default styles
