declare const styles: Readonly<
  Record<'composer' | 'editor' | 'isEmpty' | 'send' | 'list' | 'note' | 'sign' | 'mention', string>
>
export default styles
