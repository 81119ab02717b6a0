import type { NotificationConsole } from '../../shared/devkits/notices/records.ts'
import type { DeployStatus } from '../../shared/devkits/ps5/deploys.ts'
import { t } from '../texts/texts.ts'
import { Dialog, DialogBody, DialogHeader, Property, PropertyList } from '../widgets/screen/screen.ts'
import styles from './notifications.module.css'

interface DeploymentResultDialogProps {
  notification: NotificationConsole
  onClose(): void
}

/** Shows the result of a deploy for each devkit. */
export const DeploymentResultDialog = ({ notification, onClose }: DeploymentResultDialogProps) => (
  <Dialog
    className={styles.result}
    dialogHeader={
      <DialogHeader
        title={t('AppComponent.notificationPanel.dialog.deploymentResult.title')}
        onClose={onClose}
      />
    }
    dialogBody={
      <DialogBody>
        <Deployed {...notification} />
        <h3 className={styles.resultHead}>
          {t('AppComponent.notificationPanel.dialog.deploymentResult.result')}
        </h3>
        <ul>
          {notification.payload.map(
            ({ hostName, deployStatus }) =>
              deployStatus && (
                <li key={hostName} className={styles.devkit}>
                  {hostName}
                  <Result status={deployStatus} />
                </li>
              ),
          )}
        </ul>
      </DialogBody>
    }
  />
)

function Deployed({ payload: [first], devkitDevice }: NotificationConsole) {
  return (
    first && (
      <PropertyList>
        <Property name={t('AppComponent.notificationPanel.dialog.deploymentResult.info.track')}>
          {first.track.name}
        </Property>
        <Property name={t('AppComponent.notificationPanel.dialog.deploymentResult.info.version')}>
          {first.versionName}
        </Property>
        <Property name={t('AppComponent.notificationPanel.dialog.deploymentResult.info.build')}>
          {first.buildName}
        </Property>
        {devkitDevice.type === 'group' && (
          <Property name={t('AppComponent.notificationPanel.dialog.deploymentResult.info.deviceGroup')}>
            {first.deviceGroup?.name}
          </Property>
        )}
      </PropertyList>
    )
  )
}

/** Empty while the deploy to this devkit is still in progress. */
function Result({ status }: { status: DeployStatus }) {
  switch (status) {
    case 'success':
      return (
        <span className={styles.success}>
          {t('AppComponent.notificationPanel.dialog.deploymentResult.result.success')}
        </span>
      )
    case 'failed':
      return (
        <span className={styles.failed}>
          {t('AppComponent.notificationPanel.dialog.deploymentResult.result.failed')}
        </span>
      )
    case 'skipped':
      return <span>{t('AppComponent.notificationPanel.dialog.deploymentResult.result.skipped')}</span>
    case 'cancelled':
      return <span>{t('AppComponent.notificationPanel.dialog.deploymentResult.result.cancelled')}</span>
    case 'enqueue':
    case 'in_progress':
      return null
  }
}
