interface Machine {
  computerName?: string
  userName?: string
  userId?: string
}

/** The label of the machine in crash lists. */
export function getComputerMachine({ computerName, userName, userId }: Machine): string {
  if (computerName && userName) return `${computerName} (${userName})`
  return computerName || userName || userId || '-'
}
