declare const styles: Readonly<
  Record<'picture' | 'frame' | 'page' | 'hollow' | 'solid' | 'far' | 'white' | 'onWhite' | 'moving', string>
>
export default styles
