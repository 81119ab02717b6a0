declare const styles: Readonly<
  Record<'address' | 'wrongAddress' | 'done' | 'owner' | 'remove' | 'assignee', string>
>
export default styles
