declare const styles: Readonly<
  Record<
    'bar' | 'picker' | 'dropdown' | 'heading' | 'allGames' | 'games' | 'game' | 'name' | 'failure' | 'empty',
    string
  >
>
export default styles
