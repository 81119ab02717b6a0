/** Default heading for the number of versions. Another brand may replace it. */
export const TotalVersionLabel = () => 'Total versions'
