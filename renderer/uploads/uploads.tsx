/** Uploads a folder of this machine and gives the build to a track. */
import { ChannelDropArea, NewTrackUpload } from '../channels/places/places.ts'
import { UploadOffer, UploadPart } from '../installation/installation.ts'
import { fill } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { TrackUploadProgress } from './card/track-upload-progress.tsx'
import { NewTrackOffer, TrackUploadOffer } from './drop/browse.tsx'
import { DropArea } from './drop/channel-drop-area.tsx'

export { UploadsProvider } from './uploads-provider.tsx'

export const uploads: PageFeature = {
  parts: [
    fill(UploadPart, TrackUploadProgress),
    fill(UploadOffer, TrackUploadOffer),
    fill(ChannelDropArea, DropArea),
    fill(NewTrackUpload, NewTrackOffer),
  ],
}
