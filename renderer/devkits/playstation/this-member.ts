import { useAppVars } from '../../foundation/bridge/app-vars.ts'

/** The name under which the consoles' tools know the member at this machine, who holds a devkit under it. */
export function useNameOnConsoles(): string {
  const { USERNAME = '', COMPUTERNAME, USERDOMAIN = '' } = useAppVars().runtime
  return `${USERNAME}@${COMPUTERNAME || USERDOMAIN}`
}
