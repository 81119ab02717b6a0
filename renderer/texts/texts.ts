export { t, tPlain } from './lookup.ts'
export { RichText } from './rich-text.tsx'
