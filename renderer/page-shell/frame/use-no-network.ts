import { useAppState } from '../../foundation/state/state.ts'

/** Becomes false by itself once the studio can be reached again. */
export const useNoNetwork = (): boolean => useAppState().app.hasNoNetwork
