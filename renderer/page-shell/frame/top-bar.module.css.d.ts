declare const styles: Readonly<
  Record<'topBar' | 'name' | 'wordmark' | 'tools' | 'actionBar' | 'tool' | 'pressed', string>
>
export default styles
