declare const styles: Readonly<
  Record<
    'cards' | 'facts' | 'card' | 'foot' | 'here' | 'head' | 'line' | 'badges' | 'add' | 'waiting',
    string
  >
>
export default styles
