declare const styles: Readonly<Record<'welcome' | 'suggestions' | 'suggestion', string>>
export default styles
