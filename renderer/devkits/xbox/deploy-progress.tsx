import { t } from '../../texts/texts.ts'
import { Progress } from '../../widgets/screen/screen.ts'
import { DeployNotice } from '../kit/card-middle.tsx'
import { useXboxInstallStatus } from './builds.ts'
import styles from './deploy-progress.module.css'

interface DeployProgressProps {
  address: string
  folder: string
}

/** The game can start long before all of it has arrived. */
export function DeployProgress({ address, folder }: DeployProgressProps) {
  const { data: told } = useXboxInstallStatus(true)
  const title = t('GameInstallation.Xbox.deployingNotice', { target: address })
  const isThis = told?.appDirectory === folder && told.deviceAddress === address
  // The tool says nothing yet, or another version has to go first.
  if (!isThis) return <DeployNotice>{title}</DeployNotice>
  const { percentageLaunch, percentagePackage } = told.status
  return (
    <div className={styles.progress}>
      <b>{title}</b>
      <Progress percentage={percentageLaunch / 100} />
      <span>{percentageLaunch}% (Launch)</span>
      <Progress percentage={percentagePackage / 100} />
      <span>{percentagePackage}% (Package)</span>
    </div>
  )
}
