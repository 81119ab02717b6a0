declare const styles: Readonly<
  Record<
    'cards' | 'facts' | 'card' | 'here' | 'head' | 'line' | 'badges' | 'foot' | 'busy' | 'add' | 'waiting',
    string
  >
>
export default styles
