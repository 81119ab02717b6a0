declare const styles: Readonly<
  Record<'tiles' | 'tile' | 'isAlone' | 'isTall' | 'name' | 'texts' | 'description', string>
>
export default styles
