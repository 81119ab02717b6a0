declare const styles: Readonly<Record<'label' | 'row' | 'folder' | 'path' | 'unknown', string>>
export default styles
