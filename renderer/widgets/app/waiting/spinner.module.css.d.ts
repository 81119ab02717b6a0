declare const styles: Readonly<Record<'spinnerIcon', string>>
export default styles
