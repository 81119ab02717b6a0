declare const styles: Readonly<
  Record<'head' | 'section' | 'channels' | 'cards' | 'hollow' | 'channel' | 'tracks', string>
>
export default styles
