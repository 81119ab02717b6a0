declare const styles: Readonly<
  Record<'mark' | 'code' | 'list' | 'bar' | 'add' | 'platform' | 'type' | 'facts', string>
>
export default styles
