import { atom, useAtom } from 'jotai'
import type { PrimitiveAtom } from 'jotai'
import { useCallback } from 'react'

const uploadsAtom = atom<ReadonlyMap<string, unknown>>(new Map())

/** The running uploads, keyed by the id of the track whose card shows them. */
export function useUploadingBuildsByTrack<Upload>() {
  const [data, setUploads] = useAtom(uploadsAtom as PrimitiveAtom<ReadonlyMap<string, Upload>>)
  const addNewUploadingBuild = useCallback(
    (trackId: string, upload: Upload) => setUploads((uploads) => new Map(uploads).set(trackId, upload)),
    [setUploads],
  )
  const removeUploadingBuild = useCallback(
    (trackId: string) => setUploads((uploads) => new Map([...uploads].filter(([id]) => id !== trackId))),
    [setUploads],
  )
  return { data, addNewUploadingBuild, removeUploadingBuild }
}
