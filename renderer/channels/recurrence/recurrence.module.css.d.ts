declare const styles: Readonly<
  Record<'unit' | 'choices' | 'short' | 'date' | 'pair' | 'count' | 'off', string>
>
export default styles
