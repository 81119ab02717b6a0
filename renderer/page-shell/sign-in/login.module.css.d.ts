declare const styles: Readonly<Record<'login' | 'text' | 'wall' | 'here' | 'lit' | 'filling', string>>
export default styles
