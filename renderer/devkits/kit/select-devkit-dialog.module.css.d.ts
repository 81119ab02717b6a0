declare const styles: Readonly<Record<'table' | 'list' | 'isOff' | 'isChosen' | 'badges' | 'ok', string>>
export default styles
