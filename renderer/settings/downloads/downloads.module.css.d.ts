declare const styles: Readonly<
  Record<'limit' | 'amount' | 'unit' | 'tooSmall' | 'address' | 'current' | 'atRest', string>
>
export default styles
