/** Pieces for screens that manage access groups, and for the action rows of dialogs. */
export * from './actions.tsx'
export * from './dialogs.tsx'
export * from './fields.tsx'
export * from './groups.tsx'
export * from './people.tsx'
