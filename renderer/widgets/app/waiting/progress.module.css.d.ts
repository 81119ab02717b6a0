declare const styles: Readonly<
  Record<'progress' | 'filled' | 'defaultFill' | 'paused' | 'unknownLength', string>
>
export default styles
