declare const styles: Readonly<
  Record<
    | 'manage'
    | 'heading'
    | 'id'
    | 'atEnd'
    | 'statuses'
    | 'link'
    | 'label'
    | 'contested'
    | 'code'
    | 'buttons'
    | 'required',
    string
  >
>
export default styles
