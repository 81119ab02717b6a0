declare const styles: Readonly<
  Record<
    | 'textComponent'
    | 'font-bold'
    | 'isTruncated'
    | 'textComponentWithButtonTooltip'
    | 'text'
    | 'showMoreButton'
    | 'copyableTooltip'
    | 'copyableText',
    string
  >
>
export default styles
