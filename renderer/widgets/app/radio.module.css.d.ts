declare const styles: Readonly<Record<'radio' | 'radioButton' | 'checked' | 'disabled', string>>
export default styles
