/**
 * `Note` uses its type as a key, so each type needs its name here.
 */
declare const styles: Readonly<Record<'note' | 'ok' | 'info' | 'warning' | 'error' | 'failed', string>>
export default styles
