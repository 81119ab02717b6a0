declare const styles: Readonly<
  Record<'head' | 'thread' | 'track' | 'bar' | 'game' | 'render' | 'gpu' | 'isOver' | 'time', string>
>
export default styles
