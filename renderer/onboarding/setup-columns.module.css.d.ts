declare const styles: Readonly<Record<'columns' | 'isOutcomeFirst' | 'actions' | 'outcome' | 'bar', string>>
export default styles
