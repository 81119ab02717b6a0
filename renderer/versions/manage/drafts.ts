/** Unsaved texts about builds. They are kept when the member leaves the page. */
import { atom, useAtom } from 'jotai'

import { useMapAtom } from '../../foundation/hooks/hooks.ts'

interface Draft {
  text: string
  /** The saved text when the member began to edit. */
  begun: string
}

const draftsAtom = atom<ReadonlyMap<string, Draft> | null>(null)

/** `draft` is null while nothing is unsaved. */
export function useDraft(id: string) {
  const { map, setEntry, removeEntry } = useMapAtom(draftsAtom)
  return {
    draft: map?.get(id) ?? null,
    setDraft: (draft: Draft) => setEntry(id, draft),
    dropDraft: () => removeEntry(id),
  }
}

/** Which texts are open for editing. They stay open when the member chooses another build of the version. */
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
