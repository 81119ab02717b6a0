declare const styles: Readonly<
  Record<'bar' | 'picker' | 'dropdown' | 'heading' | 'games' | 'game' | 'name' | 'failure' | 'empty', string>
>
export default styles
