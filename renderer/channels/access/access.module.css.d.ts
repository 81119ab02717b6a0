declare const styles: Readonly<Record<'type' | 'dialog' | 'body', string>>
export default styles
