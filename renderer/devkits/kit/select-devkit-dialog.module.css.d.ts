declare const styles: Readonly<Record<'table' | 'isOff' | 'isChosen' | 'badges' | 'ok', string>>
export default styles
