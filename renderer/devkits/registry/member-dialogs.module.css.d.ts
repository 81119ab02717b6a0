declare const styles: Readonly<Record<'option' | 'devices', string>>
export default styles
