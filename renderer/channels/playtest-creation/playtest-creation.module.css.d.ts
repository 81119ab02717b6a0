declare const styles: Readonly<
  Record<'visibility' | 'muted' | 'pair' | 'hours' | 'info' | 'summary' | 'repeat', string>
>
export default styles
