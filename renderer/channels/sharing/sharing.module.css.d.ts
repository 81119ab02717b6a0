declare const styles: Readonly<Record<'address' | 'wrongAddress' | 'done' | 'assignee' | 'stack', string>>
export default styles
