/**
 * Types the class names that the collapsible block and its parts use.
 */
declare const styles: Readonly<
  Record<'collapsible' | 'collapsibleHeader' | 'collapsibleTitle' | 'collapsibleContent' | 'active', string>
>
export default styles
