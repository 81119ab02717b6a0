/** What the versions are counted as, unless another brand has a word of its own. */
export const TotalVersionLabel = () => 'Total versions'
