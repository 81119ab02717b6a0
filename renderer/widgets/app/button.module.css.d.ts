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
    | 'seamless'
    | 'fixed'
    | 'fullWidth',
    string
  >
>
export default styles
