declare const styles: Readonly<
  Record<'topright' | 'whiteTooltip' | 'discoverCardTooltip' | 'customerSatisfaction' | 'breakWord', string>
>
export default styles
