declare const styles: Readonly<Record<'back' | 'versionTitle' | 'cards' | 'noVersion', string>>
export default styles
