import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { electronDialogBridgeProxy } from '../../foundation/proxies/proxies.ts'
import { isPowerUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { GameInstallationNotFoundBuildUpload } from '../../installation/installation.ts'
import type { UploadOfferProps } from '../../installation/installation.ts'
import { useUploadWish } from './upload-wish.ts'
import type { TrackCard } from './upload-wish.ts'

/** For those who do not drag. */
function BrowseOffer({ card, isDisabled = false }: { card: TrackCard | null; isDisabled?: boolean }) {
  const { platform } = useAppVars().processInfo
  const [, setWish] = useUploadWish()
  async function browse() {
    const [folder] =
      (await electronDialogBridgeProxy.showOpenDialogSync({ properties: ['openDirectory'] })) ?? []
    if (folder) setWish((current) => current ?? { folder, card })
  }
  return platform === 'darwin' ? null : (
    <GameInstallationNotFoundBuildUpload disabled={isDisabled} onClickBrowse={() => void browse()} />
  )
}

/** In the foot of a track that has no build. */
export const TrackUploadOffer = ({ installation, isDisabled }: UploadOfferProps) => {
  const { track, destination } = installation
  return track && <BrowseOffer card={{ track, destination }} isDisabled={isDisabled} />
}

/** In the card that adds a track. */
export const NewTrackOffer = () => (isPowerUser(useMember().user.roles) ? <BrowseOffer card={null} /> : null)
