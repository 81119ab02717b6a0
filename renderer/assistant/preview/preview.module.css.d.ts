declare const styles: Readonly<
  Record<
    'card' | 'preview' | 'head' | 'views' | 'stage' | 'frame' | 'overlay' | 'source' | 'scroller' | 'copy',
    string
  >
>
export default styles
