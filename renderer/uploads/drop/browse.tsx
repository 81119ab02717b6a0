import type { Track } from '../../../shared/api/tracks/records.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { electronDialogBridgeProxy } from '../../foundation/proxies/proxies.ts'
import { isPowerUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { GameInstallationNotFoundBuildUpload } from '../../installation/installation.ts'
import type { UploadOfferProps } from '../../installation/installation.ts'
import { useUploadWish } from './upload-wish.ts'

/** For members who do not drag and drop. */
function BrowseOffer({ track, isDisabled = false }: { track: Track | null; isDisabled?: boolean }) {
  const { platform } = useAppVars().processInfo
  const [, setWish] = useUploadWish()
  async function browse() {
    const [folder] =
      (await electronDialogBridgeProxy.showOpenDialogSync({ properties: ['openDirectory'] })) ?? []
    if (folder) setWish((current) => current ?? { folder, track })
  }
  return platform === 'darwin' ? null : (
    <GameInstallationNotFoundBuildUpload disabled={isDisabled} onClickBrowse={() => void browse()} />
  )
}

/** In the footer of a track without a build. */
export const TrackUploadOffer = ({ installation: { track }, isDisabled }: UploadOfferProps) =>
  track && <BrowseOffer track={track} isDisabled={isDisabled} />

/** In the card that adds a track. */
export const NewTrackOffer = () => (isPowerUser(useMember().user.roles) ? <BrowseOffer track={null} /> : null)
