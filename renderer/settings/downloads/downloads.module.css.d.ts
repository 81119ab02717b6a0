declare const styles: Readonly<
  Record<'limit' | 'amount' | 'unit' | 'tooSmall' | 'address' | 'current' | 'atRest' | 'message', string>
>
export default styles
