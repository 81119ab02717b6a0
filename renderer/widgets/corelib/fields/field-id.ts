import { createContext, use } from 'react'

/** Connects a label with the field in the same container. */
export const FieldIdContext = createContext<string | undefined>(undefined)

export const useFieldId = (): string | undefined => use(FieldIdContext)

/** The id of the label, for controls that cannot be named by a label's `htmlFor`. */
export const labelIdOf = (fieldId: string): string => `${fieldId}-label`
