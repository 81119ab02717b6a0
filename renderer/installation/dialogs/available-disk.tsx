/** The space that a build needs on each drive, and the space that is free. */
import type { ReactNode } from 'react'

import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import { formatBytes } from '../../../shared/text/sizes.ts'
import { NotificationErrorIcon, WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import { AlertV2, Property, PropertyList } from '../../widgets/screen/screen.ts'
import styles from './dialogs.module.css'

type Drives = readonly CheckAvailableDiskSpace[]

/** "c:" on Windows and a volume's name on macOS. Other systems show no drive. */
function AvailableLabel({ driveLetter }: CheckAvailableDiskSpace) {
  if (driveLetter === '/') return 'Available space'
  const values = { diskLetter: driveLetter.toUpperCase() }
  return driveLetter.endsWith(':') ? (
    <RichText i18nKey="InsufficientDiskStorage.dialog.body.availableSpaceWin" values={values} />
  ) : (
    <RichText i18nKey="InsufficientDiskStorage.dialog.body.availableSpaceMac" values={values} />
  )
}

/** A figure that may be wrong has a warning with a tooltip. */
const Figure = ({ bytes, doubt }: { bytes: number; doubt: string | false | undefined }) => (
  <span className={styles.figure}>
    {doubt && (
      <span className={styles.doubt} title={doubt}>
        <WarningOutlineIcon size={14} />
      </span>
    )}
    {formatBytes(bytes)}
  </span>
)

const Drive = (drive: CheckAvailableDiskSpace) => (
  <PropertyList
    look="figures"
    title={
      drive.usage === 'stage'
        ? t('InsufficientDiskStorage.dialog.body.buildSize')
        : t('InsufficientDiskStorage.dialog.body.cacheSize')
    }
  >
    <Property name={t('AppComponent.common.required')}>
      <Figure
        bytes={drive.requiredSpace}
        doubt={drive.isGetDownloadInfoError && t('AvailableDisk.calculationDownloadSize.tooltipWarning')}
      />
    </Property>
    <Property
      name={
        <span className={styles.figure}>
          <AvailableLabel {...drive} />
          {drive.isInsufficient && (
            <span className={styles.lacking}>
              <NotificationErrorIcon size={14} />
            </span>
          )}
        </span>
      }
    >
      <Figure
        bytes={drive.availableSpace}
        doubt={
          drive.isGetAvailableDiskError && t('AvailableDisk.calculationAvailableDiskError.tooltipWarning')
        }
      />
    </Property>
  </PropertyList>
)

export const AvailableDisk = ({ availableDisk }: { availableDisk: Drives }) => (
  <div className={styles.drives}>
    {availableDisk.map((drive) => (
      <Drive key={drive.usage} {...drive} />
    ))}
  </div>
)

const settings = <u />

/** Tells the member what to do about a lack of space. Renders nothing if there is enough. */
export function InsufficientAlertMessage({ availableDisk }: { availableDisk: Drives }) {
  const lacks = (usage: CheckAvailableDiskSpace['usage']) =>
    availableDisk.some((drive) => drive.usage === usage && drive.isInsufficient)
  const message = describeLack(lacks('stage'), lacks('cache'))
  return message && <AlertV2 type="warning" message={message} />
}

function describeLack(lacksDisk: boolean, lacksCache: boolean): ReactNode {
  if (lacksDisk && lacksCache) {
    return (
      <>
        {t('AppComponent.gameInstallation.installationModal.insufficientSpaceBoth')}
        <ul className={styles.remedies}>
          <li>{t('AppComponent.gameInstallation.installationModal.insufficientSpaceBoth.diskSpace')}</li>
          <li>
            <RichText
              i18nKey="AppComponent.gameInstallation.installationModal.insufficientSpaceBoth.localCacheSpace"
              components={{ 2: settings }}
            />
          </li>
        </ul>
      </>
    )
  }
  if (lacksCache) {
    return (
      <RichText
        i18nKey="AppComponent.gameInstallation.installationModal.insufficientLocalSpace"
        components={{ 2: settings }}
      />
    )
  }
  return lacksDisk && t('AppComponent.gameInstallation.installationModal.insufficientDiskSpace')
}
