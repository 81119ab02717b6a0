/** What the member drags over a channel's page, and the folder that they have dropped or chosen. */
import { atom, useAtom } from 'jotai'

import type { Track } from '../../../shared/api/tracks/records.ts'
import type { UploadForm } from '../form/upload-choice.ts'

export interface UploadWish {
  folder: string
  /** Null for a new track. */
  track: Track | null
}

const wishAtom = atom<UploadWish | null>(null)
export const useUploadWish = () => useAtom(wishAtom)

interface RefusedUpload {
  folder: string
  /** The id of the track, or of the channel for a new track. */
  placeId: string
  form: UploadForm
}

/** Restores the form when the member brings the same folder to the same place again. */
const refusedAtom = atom<RefusedUpload | null>(null)
export const useRefusedUpload = () => useAtom(refusedAtom)

export interface FolderDrag {
  isOverPage: boolean
  /** The track whose card the files are over. */
  track: Track | null
}
export const NO_DRAG: FolderDrag = { isOverPage: false, track: null }

const dragAtom = atom(NO_DRAG)
export const useDrag = () => useAtom(dragAtom)
