declare const styles: Readonly<Record<'card', string>>
export default styles
