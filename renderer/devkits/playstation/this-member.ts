import { useAppVars } from '../../foundation/bridge/app-vars.ts'

/**
 * Returns the name that the consoles' tools use for the member at this machine. A devkit that the member uses shows
 * this name.
 */
export function useNameOnConsoles(): string {
  const { USERNAME = '', COMPUTERNAME, USERDOMAIN = '' } = useAppVars().runtime
  return `${USERNAME}@${COMPUTERNAME || USERDOMAIN}`
}
