/** Whether some of an element's content is cut off. */
export const isOverflowing = (element: Element | null | undefined): boolean =>
  !!element && (element.scrollWidth > element.clientWidth || element.scrollHeight > element.clientHeight)
