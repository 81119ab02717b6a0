declare const styles: Readonly<
  Record<'address' | 'wrongAddress' | 'done' | 'assignee' | 'stack' | 'subscribers', string>
>
export default styles
