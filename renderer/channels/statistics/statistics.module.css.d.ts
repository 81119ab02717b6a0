declare const styles: Readonly<
  Record<'statistics' | 'cards' | 'card' | 'title' | 'foot' | 'noBuild' | 'table' | 'member' | 'name', string>
>
export default styles
