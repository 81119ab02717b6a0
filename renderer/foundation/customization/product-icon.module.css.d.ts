declare const styles: Readonly<Record<'nimbrelIcon', string>>
export default styles
