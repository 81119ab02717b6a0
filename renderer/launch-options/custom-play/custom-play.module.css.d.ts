declare const styles: Readonly<
  Record<
    | 'code'
    | 'readOnly'
    | 'own'
    | 'presets'
    | 'rows'
    | 'result'
    | 'isOwn'
    | 'keep'
    | 'accounts'
    | 'account'
    | 'waiting',
    string
  >
>
export default styles
