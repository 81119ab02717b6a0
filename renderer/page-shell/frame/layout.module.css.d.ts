declare const styles: Readonly<
  Record<'page' | 'pageContentSection' | 'pageContainer' | 'covered' | 'pageContent', string>
>
export default styles
