declare const styles: Readonly<
  Record<
    | 'selectWrapper'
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
    | 'menu'
    | 'optionList'
    | 'floatingList'
    | 'optionWrapper'
    | 'checkIcon'
    | 'loadingList'
    | 'errorMessage'
    | 'marked'
    | 'clearButton',
    string
  >
>
export default styles
