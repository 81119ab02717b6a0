declare const styles: Readonly<
  Record<'pagination' | 'pageField' | 'description' | 'quiet' | 'rowMenu', string>
>
export default styles
