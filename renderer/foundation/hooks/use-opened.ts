import { useState } from 'react'

/**
 * What the open dialog is about; null while no dialog is open. Work that outlives its dialog may call `close` a second
 * time. By then the member may have opened the next dialog, which stays open.
 *
 *   const { opened, open, close } = useOpened<GameVersion>()
 *   <VersionsListTable onDelete={open} />
 *   {opened && <VersionsDeleteModal version={opened} onClose={close} />}
 */
export function useOpened<Subject>() {
  const [opened, open] = useState<Subject | null>(null)
  return { opened, open, close: () => open((now) => (now === opened ? null : now)) }
}
