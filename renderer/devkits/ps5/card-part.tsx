import type { DevkitPartProps } from '../../installation/installation.ts'
import { useFeatureFlag } from '../../page-shell/hooks/feature-flag.ts'
import { t } from '../../texts/texts.ts'
import { CardWaits } from '../kit/card-middle.tsx'
import { ManyDevicesCard } from '../many/many-card.tsx'
import { ConsoleCard } from '../playstation/console-card.tsx'
import { MissingToolAlerts } from '../playstation/missing-tool-alerts.tsx'
import { ps5Console } from './console.ts'
import { usePS5Tools } from './devkits.ts'

/** Shown in the card of an installed PS5 build. */
export function PS5CardPart(part: DevkitPartProps) {
  const tools = usePS5Tools()
  const { isEnabledFeatureMultipleDevice } = useFeatureFlag()
  if (tools.phase === 'asking') return <CardWaits />
  if (tools.phase === 'ready') {
    const { track, channel } = part.installation
    const isForMany = isEnabledFeatureMultipleDevice && track && channel
    return isForMany ? (
      <ManyDevicesCard {...part} track={track} channel={channel} />
    ) : (
      <ConsoleCard {...part} console={ps5Console} />
    )
  }
  const { prosperoSDK, prosperoCtrl, prosperoRun, prosperoPub } = tools.missing ?? {}
  return (
    <MissingToolAlerts
      hasSDK={prosperoSDK}
      hasPublishingTools={prosperoPub}
      hasTargetManager={prosperoCtrl && prosperoRun}
      texts={{
        sdk: t('GameInstallation.PS5.NoProsperoAlert'),
        publishingTools: t('GameInstallation.PS5.NoProsperoPublishingToolsAlert'),
        targetManager: t('GameInstallation.PS5.NoProsperoTargetManagerServerAlert'),
      }}
    />
  )
}
