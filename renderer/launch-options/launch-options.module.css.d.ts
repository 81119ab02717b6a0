declare const styles: Readonly<
  Record<'mark' | 'code' | 'list' | 'bar' | 'platform' | 'type' | 'facts', string>
>
export default styles
