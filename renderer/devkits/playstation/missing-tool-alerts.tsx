import { Note } from '../../widgets/screen/screen.ts'

interface MissingToolAlertsProps {
  /** Undefined means false. */
  hasSDK: boolean | undefined
  hasPublishingTools: boolean | undefined
  hasTargetManager: boolean | undefined
  texts: Record<'sdk' | 'publishingTools' | 'targetManager', string>
}

/** Shows which parts of the console's SDK are missing on this machine. */
export function MissingToolAlerts({
  hasSDK = false,
  hasPublishingTools = false,
  hasTargetManager = false,
  texts,
}: MissingToolAlertsProps) {
  if (!hasSDK) return <Note type="warning">{texts.sdk}</Note>
  return (
    <>
      {!hasPublishingTools && <Note type="warning">{texts.publishingTools}</Note>}
      {!hasTargetManager && <Note type="warning">{texts.targetManager}</Note>}
    </>
  )
}
