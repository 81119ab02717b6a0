/** Whether an element's content is wider or higher than what shows of it. */
export const isOverflowing = (element: Element | null | undefined): boolean =>
  !!element && (element.scrollWidth > element.clientWidth || element.scrollHeight > element.clientHeight)
