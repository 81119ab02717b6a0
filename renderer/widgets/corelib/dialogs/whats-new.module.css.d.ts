declare const styles: Readonly<Record<'dialog' | 'body' | 'page' | 'loadingPage' | 'redirectButton', string>>
export default styles
