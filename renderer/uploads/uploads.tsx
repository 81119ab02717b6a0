/** From a folder on a desk to the build that a track delivers. */
import { UploadPart } from '../installation/installation.ts'
import { fill } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { TrackUploadProgress } from './card/track-upload-progress.tsx'

export { UploadsProvider } from './uploads-provider.tsx'

export const uploads: PageFeature = {
  parts: [fill(UploadPart, TrackUploadProgress)],
}
