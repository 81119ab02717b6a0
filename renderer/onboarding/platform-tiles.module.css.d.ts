declare const styles: Readonly<Record<'tiles' | 'tile', string>>
export default styles
