declare const styles: Readonly<Record<'note', string>>
export default styles
