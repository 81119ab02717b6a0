declare const styles: Readonly<Record<'button' | 'held' | 'panel' | 'head' | 'entries' | 'foot', string>>
export default styles
