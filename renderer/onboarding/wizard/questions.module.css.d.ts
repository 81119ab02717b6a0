declare const styles: Readonly<
  Record<'question' | 'title' | 'label' | 'field' | 'hint' | 'explained', string>
>
export default styles
