declare const styles: Readonly<
  Record<
    'band' | 'base' | 'blue' | 'yellow' | 'green' | 'isTall' | 'top' | 'right' | 'foot' | 'loading',
    string
  >
>
export default styles
