declare const styles: Readonly<Record<'tab', string>>
export default styles
