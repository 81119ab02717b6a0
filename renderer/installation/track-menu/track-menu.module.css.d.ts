declare const styles: Readonly<
  Record<
    | 'option'
    | 'bad'
    | 'history'
    | 'timeline'
    | 'entry'
    | 'hollow'
    | 'code'
    | 'breaksAnywhere'
    | 'statuses'
    | 'status'
    | 'linkBox'
    | 'link',
    string
  >
>
export default styles
