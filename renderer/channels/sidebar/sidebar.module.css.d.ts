declare const styles: Readonly<Record<'dot', string>>
export default styles
