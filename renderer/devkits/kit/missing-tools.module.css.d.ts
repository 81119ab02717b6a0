declare const styles: Readonly<Record<'picture', string>>
export default styles
