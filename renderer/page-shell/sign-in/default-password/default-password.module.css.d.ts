declare const styles: Readonly<
  Record<'page' | 'form' | 'sign' | 'title' | 'right' | 'wrong' | 'foot' | 'logo', string>
>
export default styles
