/** What the member drags over a channel's page, and the folder that they have given it. */
import { atom, useAtom } from 'jotai'

import type { Track } from '../../../shared/api/tracks/records.ts'
import type { UploadForm } from '../form/upload-choice.ts'

export interface UploadWish {
  folder: string
  /** Null for a new one. */
  track: Track | null
}

const wishAtom = atom<UploadWish | null>(null)
export const useUploadWish = () => useAtom(wishAtom)

interface RefusedUpload {
  folder: string
  /** The track, or the channel that was to get a new one. */
  placeId: string
  form: UploadForm
}

/** Whoever brings the same folder to the same place again goes on with what they have filled in. */
const refusedAtom = atom<RefusedUpload | null>(null)
export const useRefusedUpload = () => useAtom(refusedAtom)

export interface Drag {
  isOverPage: boolean
  /** Over whose card. */
  track: Track | null
}
export const NO_DRAG: Drag = { isOverPage: false, track: null }

const dragAtom = atom(NO_DRAG)
export const useDrag = () => useAtom(dragAtom)
