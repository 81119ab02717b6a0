declare const styles: Readonly<Record<'address' | 'wrongAddress' | 'done' | 'owner' | 'assignee', string>>
export default styles
