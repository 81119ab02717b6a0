import { createContext, use } from 'react'

/** Ties a label to the field that stands in the same container. */
export const FieldIdContext = createContext<string | undefined>(undefined)

export const useFieldId = (): string | undefined => use(FieldIdContext)

/** For controls that a label element cannot name by itself. */
export const labelIdOf = (fieldId: string): string => `${fieldId}-label`
