declare const styles: Readonly<
  Record<'panel' | 'isFull' | 'head' | 'tools' | 'body' | 'column' | 'foot' | 'context' | 'note', string>
>
export default styles
