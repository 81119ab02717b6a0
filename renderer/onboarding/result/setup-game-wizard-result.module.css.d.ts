declare const styles: Readonly<
  Record<
    | 'made'
    | 'title'
    | 'label'
    | 'gameName'
    | 'key'
    | 'keyFailed'
    | 'rule'
    | 'section'
    | 'muted'
    | 'channels'
    | 'channel'
    | 'track'
    | 'column'
    | 'whatsNext'
    | 'note'
    | 'bar',
    string
  >
>
export default styles
