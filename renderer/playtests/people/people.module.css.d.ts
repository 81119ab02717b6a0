declare const styles: Readonly<
  Record<
    | 'head'
    | 'audience'
    | 'isToDo'
    | 'filters'
    | 'search'
    | 'personaFilter'
    | 'personaName'
    | 'chosen'
    | 'isLong'
    | 'half'
    | 'name'
    | 'personaColumn'
    | 'player'
    | 'avatar'
    | 'persona'
    | 'quiet'
    | 'ask'
    | 'assessment',
    string
  >
>
export default styles
