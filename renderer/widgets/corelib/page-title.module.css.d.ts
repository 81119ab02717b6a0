/**
 * Types the class names of the imported page title stylesheet, so that a misspelt name does not
 * compile.
 */
declare const styles: Readonly<
  Record<
    'pageTitle' | 'spaced' | 'breadcrumbs' | 'line' | 'texts' | 'title' | 'description' | 'right',
    string
  >
>
export default styles
