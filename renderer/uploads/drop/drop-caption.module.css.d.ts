declare const styles: Readonly<Record<'caption' | 'overCard' | 'meant', string>>
export default styles
