declare const styles: Readonly<
  Record<'spinner' | 'center' | 'spinnerIcon' | 'spin' | 'sm' | 'md' | 'lg' | 'xl' | 'text' | 'muted', string>
>
export default styles
