declare const styles: Readonly<
  Record<'dialog' | 'head' | 'frame' | 'sidebar' | 'upcoming' | 'channel' | 'name' | 'bar' | 'tracks', string>
>
export default styles
