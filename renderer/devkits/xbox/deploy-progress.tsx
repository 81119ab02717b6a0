import { t } from '../../texts/texts.ts'
import { Progress } from '../../widgets/screen/screen.ts'
import { DeployNotice } from '../kit/card-middle.tsx'
import { useXboxInstallStatus } from './builds.ts'
import styles from './deploy-progress.module.css'

interface DeployProgressProps {
  address: string
  folder: string
}

export function DeployToXboxProgress({ address, folder }: DeployProgressProps) {
  const { data: told } = useXboxInstallStatus(true)
  const title = t('GameInstallation.Xbox.deployingNotice', { target: address })
  const isThis = told?.appDirectory === folder && told.deviceAddress === address
  // There is no progress yet, or another version is being uninstalled first.
  if (!isThis) return <DeployNotice>{title}</DeployNotice>
  const { percentageLaunch, percentagePackage } = told.status
  return <TwoBars title={title} launch={percentageLaunch} package={percentagePackage} />
}

interface TwoBarsProps {
  title: string
  /**
   * In percent. `launch` is the progress of the part that the game needs to start, and `package` that of the whole
   * build.
   */
  launch: number
  package: number
}

export const TwoBars = ({ title, launch, package: all }: TwoBarsProps) => (
  <div className={styles.progress}>
    <b>{title}</b>
    <Progress percentage={launch / 100} />
    <span>{launch}% (Launch)</span>
    <Progress percentage={all / 100} />
    <span>{all}% (Package)</span>
  </div>
)
