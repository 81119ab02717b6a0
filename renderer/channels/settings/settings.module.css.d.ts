declare const styles: Readonly<
  Record<
    'dialog' | 'section' | 'head' | 'name' | 'text' | 'note' | 'line' | 'actions' | 'destructive',
    string
  >
>
export default styles
