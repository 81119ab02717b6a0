declare const styles: Readonly<Record<'header' | 'name' | 'turned' | 'alert', string>>
export default styles
