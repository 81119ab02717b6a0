declare const styles: Readonly<
  Record<'badge' | 'normalCase' | 'base' | 'green' | 'yellow' | 'red' | 'blue' | 'deepBlue', string>
>
export default styles
