declare const styles: Readonly<
  Record<
    | 'regularH2'
    | 'regularH3'
    | 'boldH3'
    | 'regularH4'
    | 'boldH4'
    | 'regularP1'
    | 'boldP1'
    | 'regular14'
    | 'regularH6'
    | 'boldH6'
    | 'regularP2'
    | 'boldP2'
    | 'regularP3'
    | 'boldP3'
    | 'boldP4'
    | 'regularP6'
    | 'boldP6'
    | 'monospace',
    string
  >
>
export default styles
