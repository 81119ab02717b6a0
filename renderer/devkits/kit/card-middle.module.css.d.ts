declare const styles: Readonly<Record<'link' | 'fill' | 'running', string>>
export default styles
