declare const styles: Readonly<
  Record<'pagination' | 'pageField' | 'description' | 'quiet' | 'row' | 'rowMenu', string>
>
export default styles
