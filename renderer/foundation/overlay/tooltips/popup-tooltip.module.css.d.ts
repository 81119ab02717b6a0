declare const styles: Readonly<
  Record<'bubble' | 'top' | 'bottom' | 'left' | 'right' | 'clickable' | 'dark', string>
>
export default styles
