declare const styles: Readonly<
  Record<'pagination' | 'pageField' | 'description' | 'question' | 'quiet' | 'rowMenu', string>
>
export default styles
