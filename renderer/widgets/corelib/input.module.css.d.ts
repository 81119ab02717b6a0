declare const styles: Readonly<
  Record<
    | 'labelWrapper'
    | 'inputLabelName'
    | 'label'
    | 'required'
    | 'input'
    | 'active'
    | 'hasError'
    | 'inputGroup'
    | 'outline'
    | 'outlineOnHover'
    | 'clickable'
    | 'disabled'
    | 'padding6px8px'
    | 'padding0'
    | 'height36px'
    | 'iconRight'
    | 'showBtn'
    | 'showPassword'
    | 'hidePassword'
    | 'helperTextContainer'
    | 'inputMessageWrapper'
    | 'errorMessage'
    | 'errorMessageText'
    | 'warningIcon',
    string
  >
>
export default styles
