declare const styles: Readonly<Record<'rootLevelContainer', string>>
export default styles
