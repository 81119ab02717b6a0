declare const styles: Readonly<
  Record<
    | 'button'
    | 'small'
    | 'regular'
    | 'large'
    | 'extraLarge'
    | 'customSize'
    | 'seamless'
    | 'primary'
    | 'secondary'
    | 'integration'
    | 'destructive'
    | 'disabled'
    | 'fixed'
    | 'fixedWidth'
    | 'fullWidth'
    | 'iconOnly'
    | 'text'
    | 'icon'
    | 'iconWithoutBorder'
    | 'link'
    | 'loadingIcon'
    | 'popupTooltip'
    | 'textWithIcon',
    string
  >
>
export default styles
