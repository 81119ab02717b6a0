/**
 * Types the classes that `TypographyStyles` maps, so a misspelt one fails to compile.
 */
declare const styles: Readonly<
  Record<
    'h1' | 'h2' | 'h3' | 'h4' | 'p2' | 'p1' | 'p3' | 'p4' | 'bold' | 'roboto' | 'inter' | 'monospace',
    string
  >
>
export default styles
