declare const styles: Readonly<Record<'description' | 'name', string>>
export default styles
