declare const styles: Readonly<
  Record<'panel' | 'isWide' | 'head' | 'foot' | 'body' | 'talk' | 'question' | 'field', string>
>
export default styles
