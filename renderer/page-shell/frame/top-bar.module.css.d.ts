declare const styles: Readonly<
  Record<'topBar' | 'name' | 'wordmark' | 'tools' | 'actionBar' | 'tool' | 'toolName' | 'pressed', string>
>
export default styles
