declare const styles: Readonly<
  Record<
    | 'button'
    | 'small'
    | 'regular'
    | 'large'
    | 'extraLarge'
    | 'fixedWidth'
    | 'iconOnly'
    | 'primary'
    | 'secondary'
    | 'integration'
    | 'destructive'
    | 'text'
    | 'icon'
    | 'iconWithoutBorder'
    | 'link'
    | 'disabled'
    | 'loadingIcon'
    | 'popupTooltip'
    | 'customSize'
    | 'textWithIcon',
    string
  >
>
export default styles
