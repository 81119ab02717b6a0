declare const styles: Readonly<
  Record<
    | 'button'
    | 'small'
    | 'regular'
    | 'large'
    | 'extraLarge'
    | 'fixed'
    | 'fullWidth'
    | 'primary'
    | 'secondary'
    | 'destructive'
    | 'seamless'
    | 'disabled',
    string
  >
>
export default styles
