declare const styles: Readonly<Record<'tabs' | 'menu' | 'blue' | 'tab' | 'active' | 'content', string>>
export default styles
