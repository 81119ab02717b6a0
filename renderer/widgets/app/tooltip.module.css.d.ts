declare const styles: Readonly<
  Record<
    | 'tooltip'
    | 'tooltipText'
    | 'top'
    | 'bottom'
    | 'topright'
    | 'whiteTooltip'
    | 'discoverCardTooltip'
    | 'customerSatisfaction'
    | 'breakWord',
    string
  >
>
export default styles
