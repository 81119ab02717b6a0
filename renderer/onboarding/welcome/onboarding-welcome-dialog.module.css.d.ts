declare const styles: Readonly<
  Record<'dialog' | 'body' | 'wordmark' | 'close' | 'lead' | 'cards' | 'start' | 'resources', string>
>
export default styles
