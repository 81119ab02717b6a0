declare const styles: Readonly<Record<'root', string>>
export default styles
