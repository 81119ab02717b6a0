import { rightOrNull } from '../../../shared/core/result.ts'
import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import { t } from '../../texts/texts.ts'
import type { AutoUpdateParts } from './update-actions.ts'
import type { RecordStores } from '../cache/persisted-maps.ts'

interface Sources {
  layer: Pick<AutoUpdateParts['layer'], 'controlBindingTracker'>
  stores: Pick<RecordStores, 'tracks'>
  getHost(): Pick<ReturnType<AutoUpdateParts['getHost']>, 'getWishes' | 'getSettings'>
}

/** The message for the member when an update has failed. Takes the reference as it was before the failure. */
export async function describeFailedUpdate(
  { referenceUsage: usage, old }: ControlReference,
  { layer, stores, getHost }: Sources,
): Promise<string> {
  const trackId = usage.type === 'track' ? usage.trackId : ''
  const gameId = layer.controlBindingTracker.getById(old.controlId ?? '')?.criteria.gameId
  const track = trackId && gameId && rightOrNull(await stores.tracks.getOrFetch({ gameId, trackId }))
  const trackName = track ? ` ${track.name}` : ''
  const { getWishes, getSettings } = getHost()
  const isTriedAgain = getWishes()[trackId]?.autoDownload || (await getSettings()).autoUpdateDownloadChannel
  return isTriedAgain
    ? t('AppComponent.build.failureUpdate', { trackName })
    : t('AppComponent.build.failureUpdateOnce', { trackName })
}
