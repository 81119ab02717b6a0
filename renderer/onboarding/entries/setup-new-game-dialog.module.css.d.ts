declare const styles: Readonly<Record<'description', string>>
export default styles
