declare const styles: Readonly<
  Record<
    | 'divider'
    | 'id'
    | 'session'
    | 'duration'
    | 'time'
    | 'fps'
    | 'bottleneck'
    | 'actions'
    | 'quiet'
    | 'figure'
    | 'occurrences'
    | 'count'
    | 'track'
    | 'share',
    string
  >
>
export default styles
