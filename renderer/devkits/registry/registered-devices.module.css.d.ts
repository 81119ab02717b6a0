declare const styles: Readonly<Record<'registry' | 'lists' | 'list' | 'head' | 'action', string>>
export default styles
