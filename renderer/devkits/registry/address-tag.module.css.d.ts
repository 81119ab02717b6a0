declare const styles: Readonly<Record<'address', string>>
export default styles
