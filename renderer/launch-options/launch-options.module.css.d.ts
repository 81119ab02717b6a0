declare const styles: Readonly<
  Record<'mark' | 'code' | 'wholeWord' | 'list' | 'bar' | 'add' | 'platform' | 'type' | 'facts', string>
>
export default styles
