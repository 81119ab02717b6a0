declare const styles: Readonly<
  Record<'tabs' | 'summary' | 'figures' | 'counts' | 'topCrash' | 'exception' | 'frame' | 'graph', string>
>
export default styles
