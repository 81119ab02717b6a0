declare const styles: Readonly<Record<'menu' | 'icon' | 'external' | 'active', string>>
export default styles
