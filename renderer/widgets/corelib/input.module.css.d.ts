/**
 * Lists the class names that code may read from the CSS module beside it. Type checking sees only
 * this list, so a class renamed in the stylesheet has to be renamed here too.
 */
declare const styles: Readonly<
  Record<
    | 'field'
    | 'fieldBox'
    | 'showBtn'
    | 'labelWrapper'
    | 'inputLabelName'
    | 'label'
    | 'required'
    | 'before'
    | 'infoAnchor'
    | 'count'
    | 'input'
    | 'active'
    | 'withRightIcon'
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
