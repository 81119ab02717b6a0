declare const styles: Readonly<
  Record<'page' | 'pageContentSection' | 'pageContainer' | 'pageContent', string>
>
export default styles
