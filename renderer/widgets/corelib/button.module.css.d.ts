declare const styles: Readonly<
  Record<
    | 'button'
    | 'small'
    | 'regular'
    | 'large'
    | 'extraLarge'
    | 'primary'
    | 'secondary'
    | 'integration'
    | 'destructive'
    | 'disabled'
    | 'fixedWidth'
    | 'iconOnly'
    | 'text'
    | 'icon'
    | 'iconWithoutBorder'
    | 'link'
    | 'loadingIcon'
    | 'popupTooltip'
    | 'customSize'
    | 'textWithIcon',
    string
  >
>
export default styles
