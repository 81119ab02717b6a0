declare const styles: Readonly<Record<'option' | 'devices' | 'remove', string>>
export default styles
