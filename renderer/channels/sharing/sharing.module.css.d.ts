declare const styles: Readonly<Record<'address' | 'wrongAddress' | 'done' | 'assignee', string>>
export default styles
