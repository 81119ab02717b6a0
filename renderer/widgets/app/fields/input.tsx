export { ErrorMessage, Input, InputContainer, InputLabel, InputStyles } from '../../corelib/fields/field.tsx'
