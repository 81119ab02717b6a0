declare const styles: Readonly<
  Record<
    | 'selection'
    | 'bordered'
    | 'open'
    | 'text'
    | 'isSelected'
    | 'textWhite'
    | 'whiteBold'
    | 'arrowIcon'
    | 'loadingIcon'
    | 'disabled'
    | 'selectMenu'
    | 'errorMessage'
    | 'clearButton',
    string
  >
>
export default styles
