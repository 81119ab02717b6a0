interface Machine {
  computerName?: string
  userName?: string
  userId?: string
}

/** What a crash's machine is called in lists. */
export function getComputerMachine({ computerName, userName, userId }: Machine): string {
  if (computerName && userName) return `${computerName} (${userName})`
  return computerName || userName || userId || '-'
}
