declare const styles: Readonly<Record<'popupTooltip' | 'maxWidthFitContent', string>>
export default styles
