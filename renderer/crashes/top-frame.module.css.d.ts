declare const styles: Readonly<Record<'frame' | 'path' | 'line', string>>
export default styles
