import { useState } from 'react'

/**
 * What the open dialog is about, or null. Work may go on after its dialog was closed, and then ends it once more: by
 * that time the member may have opened the next one, which stays.
 *
 *   const { opened, open, close } = useOpened<GameVersion>()
 *   <VersionsTable onDelete={open} />
 *   {opened && <DeleteVersionDialog version={opened} onClose={close} />}
 */
export function useOpened<Subject>() {
  const [opened, open] = useState<Subject | null>(null)
  return { opened, open, close: () => open((now) => (now === opened ? null : now)) }
}
