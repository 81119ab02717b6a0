declare const styles: Readonly<Record<'window' | 'head' | 'body' | 'foot' | 'warning' | 'link', string>>
export default styles
