declare const styles: Readonly<
  Record<'question' | 'answer' | 'table' | 'code' | 'codeScroller' | 'copy', string>
>
export default styles
