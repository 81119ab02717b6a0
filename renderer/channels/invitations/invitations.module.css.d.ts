declare const styles: Readonly<Record<'stack' | 'subscribers' | 'list' | 'label', string>>
export default styles
