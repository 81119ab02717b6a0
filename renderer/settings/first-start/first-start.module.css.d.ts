declare const styles: Readonly<Record<'window' | 'head' | 'body' | 'foot' | 'name' | 'link', string>>
export default styles
