declare const styles: Readonly<Record<'initials' | 'card' | 'who' | 'roles', string>>
export default styles
