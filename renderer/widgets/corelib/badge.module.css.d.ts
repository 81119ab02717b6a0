declare const styles: Readonly<
  Record<'badge' | 'sm' | 'xs' | 'default' | 'success' | 'warning' | 'info', string>
>
export default styles
