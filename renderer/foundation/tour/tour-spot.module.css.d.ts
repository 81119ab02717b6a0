declare const styles: Readonly<Record<'highlightElement', string>>
export default styles
