declare const styles: Readonly<Record<'info' | 'comment' | 'buttons' | 'error', string>>
export default styles
