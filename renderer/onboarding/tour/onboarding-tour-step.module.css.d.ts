declare const styles: Readonly<
  Record<
    | 'spotlight'
    | 'bubble'
    | 'count'
    | 'buttons'
    | 'beside'
    | 'besideRail'
    | 'besideList'
    | 'besideCard'
    | 'below'
    | 'before'
    | 'beforeMenu'
    | 'alone',
    string
  >
>
export default styles
