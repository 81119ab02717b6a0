declare const styles: Readonly<Record<'invitation', string>>
export default styles
