/** Reads a number field. An empty field counts as 0. */
export const wholeNumber = (text: string): number => Math.trunc(Number(text)) || 0
