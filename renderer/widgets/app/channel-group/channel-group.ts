/** Parts of the screens for access groups, and the action rows of dialogs. */
export * from './actions.tsx'
export * from './dialogs.tsx'
export * from './fields.tsx'
export * from './groups.tsx'
export * from './people.tsx'
