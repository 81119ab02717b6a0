/**
 * Types the class names of the input's style sheet, so a misspelt one fails to compile. A class
 * added there must be added here too.
 */
declare const styles: Readonly<
  Record<
    | 'labelWrapper'
    | 'inputLabelName'
    | 'label'
    | 'required'
    | 'infoIcon'
    | 'count'
    | 'input'
    | 'hasError'
    | 'inputGroup'
    | 'outline'
    | 'outlineOnHover'
    | 'active'
    | 'clickable'
    | 'disabled'
    | 'padding6px8px'
    | 'padding0'
    | 'height36px'
    | 'iconRight'
    | 'helperTextContainer'
    | 'errorMessage'
    | 'labelRow',
    string
  >
>
export default styles
