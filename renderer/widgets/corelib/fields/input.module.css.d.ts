/**
 * Types the class names of the CSS module as a closed, read-only set of keys, so that a misspelled
 * name fails type checking instead of giving undefined at run time.
 */
declare const styles: Readonly<
  Record<
    | 'labelWrapper'
    | 'inputLabelName'
    | 'label'
    | 'required'
    | 'infoAnchor'
    | 'count'
    | 'input'
    | 'hasError'
    | 'inputGroup'
    | 'active'
    | 'outline'
    | 'outlineOnHover'
    | 'clickable'
    | 'disabled'
    | 'padding6px8px'
    | 'padding0'
    | 'height36px'
    | 'iconRight'
    | 'helperTextContainer'
    | 'field'
    | 'fieldBox'
    | 'showBtn'
    | 'before'
    | 'withRightIcon'
    | 'showPassword'
    | 'hidePassword'
    | 'inputMessageWrapper'
    | 'errorMessage'
    | 'errorMessageText'
    | 'warningIcon'
    | 'labelRow',
    string
  >
>
export default styles
