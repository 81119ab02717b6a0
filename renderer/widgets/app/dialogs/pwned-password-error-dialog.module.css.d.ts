declare const styles: Readonly<
  Record<
    | 'pwnedPasswordErrorDialog'
    | 'pwnedPasswordErrorBody'
    | 'warningIcon'
    | 'pwnedPasswordErrorTitle'
    | 'pwnedPasswordErrorContent'
    | 'pwnedPasswordErrorDialogFooter',
    string
  >
>
export default styles
