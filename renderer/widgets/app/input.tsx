export { ErrorMessage, Input, InputContainer, InputLabel, InputStyles } from '../corelib/field.tsx'
