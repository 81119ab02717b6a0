declare const styles: Readonly<
  Record<
    | 'facts'
    | 'files'
    | 'replaced'
    | 'sign'
    | 'to'
    | 'pair'
    | 'choices'
    | 'stacked'
    | 'encryption'
    | 'required',
    string
  >
>
export default styles
