declare const styles: Readonly<
  Record<
    'manage' | 'heading' | 'id' | 'atEnd' | 'statuses' | 'link' | 'label' | 'code' | 'buttons' | 'required',
    string
  >
>
export default styles
