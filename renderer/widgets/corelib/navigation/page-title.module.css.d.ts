/**
 * Types the class names, so that other names fail to compile.
 */
declare const styles: Readonly<
  Record<
    'pageTitle' | 'spaced' | 'breadcrumbs' | 'line' | 'texts' | 'bottom' | 'title' | 'description' | 'right',
    string
  >
>
export default styles
