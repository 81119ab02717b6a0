declare const styles: Readonly<Record<'frame', string>>
export default styles
