declare const styles: Readonly<
  Record<
    | 'selectWrapper'
    | 'selection'
    | 'bordered'
    | 'open'
    | 'arrowIcon'
    | 'text'
    | 'isSelected'
    | 'textWhite'
    | 'whiteBold'
    | 'loadingIcon'
    | 'disabled'
    | 'optionList'
    | 'optionWrapper'
    | 'checkIcon'
    | 'loadingList'
    | 'errorMessage',
    string
  >
>
export default styles
