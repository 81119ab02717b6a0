declare const styles: Readonly<Record<'registry' | 'lists' | 'list' | 'head' | 'address', string>>
export default styles
