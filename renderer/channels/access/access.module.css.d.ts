declare const styles: Readonly<Record<'type' | 'dialog', string>>
export default styles
