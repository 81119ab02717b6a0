/**
 * Types the stylesheet's default export as a read-only record of class names.
 */
declare const styles: Readonly<Record<'middlePanelShell', string>>
export default styles
