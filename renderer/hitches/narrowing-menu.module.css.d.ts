declare const styles: Readonly<Record<'menu' | 'chosen', string>>
export default styles
