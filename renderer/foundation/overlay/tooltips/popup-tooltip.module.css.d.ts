declare const styles: Readonly<Record<'bubble' | 'clickable' | 'dark', string>>
export default styles
