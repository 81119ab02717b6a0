declare const styles: Readonly<
  Record<'proof' | 'explanation' | 'state' | 'table' | 'invalid' | 'unclear', string>
>
export default styles
