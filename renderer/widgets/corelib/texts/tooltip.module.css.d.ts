/**
 * Types the classes for the tooltip bubble and the information icon.
 */
declare const styles: Readonly<
  Record<'popupTooltip' | 'maxWidthFitContent' | 'infoAnchor' | 'infoIcon', string>
>
export default styles
