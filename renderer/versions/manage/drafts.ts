/** What the member is writing about builds: it outlives the page, so that they may look something up meanwhile. */
import { atom, useAtom } from 'jotai'

import { useMapAtom } from '../../foundation/hooks/hooks.ts'

interface Draft {
  text: string
  /** What was saved when the member began to write. */
  begun: string
}

const draftsAtom = atom<ReadonlyMap<string, Draft> | null>(null)

/** Null while the text is the saved one. */
export function useDraft(id: string) {
  const { map, setEntry, removeEntry } = useMapAtom(draftsAtom)
  return {
    draft: map?.get(id) ?? null,
    setDraft: (draft: Draft) => setEntry(id, draft),
    dropDraft: () => removeEntry(id),
  }
}

/** The texts that are being edited stay so when another build of the version is chosen. */
export type EditedTexts = Partial<Record<'launchArguments' | 'releaseNotes', boolean>>

const editedAtom = atom<{ versionId: string; texts: EditedTexts }>({ versionId: '', texts: {} })

export function useEditedTexts(versionId: string) {
  const [edited, setEdited] = useAtom(editedAtom)
  const change = (texts: EditedTexts) =>
    setEdited((latest) => ({
      versionId,
      texts: latest.versionId === versionId ? { ...latest.texts, ...texts } : texts,
    }))
  return [edited.versionId === versionId ? edited.texts : {}, change] as const
}
