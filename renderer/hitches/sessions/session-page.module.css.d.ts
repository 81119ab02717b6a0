declare const styles: Readonly<Record<'facts', string>>
export default styles
