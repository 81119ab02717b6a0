declare const styles: Readonly<Record<'progress', string>>
export default styles
