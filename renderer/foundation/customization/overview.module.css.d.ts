declare const styles: Readonly<Record<'defaultBackground', string>>
export default styles
