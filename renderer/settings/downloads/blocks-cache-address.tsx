import { useRef, useState } from 'react'

import { buildSettings } from '../../../shared/build-settings.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { isClickInside, useWindowClick } from '../../foundation/overlay/overlay.ts'
import {
  useClosestLocalBlocksCacheManager,
  useLocalBlocksCacheVerifier,
} from '../../installation-orchestration/automation/automation.ts'
import type {
  LocalBlocksCacheManager,
  AddressCheck,
} from '../../installation-orchestration/automation/automation.ts'
import { RichText, t } from '../../texts/texts.ts'
import {
  Button,
  ExternalLink,
  Input,
  Note,
  SettingRow,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import { useSaveSettings } from '../save-settings.ts'
import settingStyles from '../settings.module.css'
import styles from './downloads.module.css'

/** The address of a cache server in the studio's network, which makes downloads faster. */
export function BlocksCacheAddress() {
  const manager = useClosestLocalBlocksCacheManager()
  const [isOpen, setIsOpen] = useState(false)
  if (!manager) return null
  const { localCacheGuide } = buildSettings.links
  return (
    <SettingRow
      title={t('setting.localCacheVerifier.title')}
      description={
        localCacheGuide && (
          <ExternalLink isExternal to={localCacheGuide} className={settingStyles.link}>
            Learn More
          </ExternalLink>
        )
      }
      control={
        !isOpen && (
          <>
            <span className={styles.current}>
              {manager.address ?? t('setting.localCacheVerifier.notSet')}
            </span>
            <Button buttonVariant="secondary" onClick={() => setIsOpen(true)}>
              {t('setting.localCacheVerifier.changeButton')}
            </Button>
          </>
        )
      }
    >
      {isOpen && <AddressEditor manager={manager} onClose={() => setIsOpen(false)} />}
    </SettingRow>
  )
}

interface AddressEditorProps {
  manager: LocalBlocksCacheManager
  onClose(): void
}

/** Saves an address only after a blocks cache has answered there. */
function AddressEditor({ manager, onClose }: AddressEditorProps) {
  const saved = manager.address ?? ''
  const [address, setAddress] = useState(saved)
  const [isEditing, setIsEditing] = useState(true)
  const { verification, verify, forget } = useLocalBlocksCacheVerifier()
  const { tellFailed } = useSaveSettings()
  const row = useRef<HTMLDivElement>(null)

  const hasChanged = address !== saved
  const isVerifying = verification?.t === 'verifying'
  const isVerified = verification?.t === 'done' && !isLeft(verification.result)
  const canBeSaved = address === '' || isVerified
  const canBeVerified = hasChanged && !isVerifying && !canBeSaved

  useWindowClick(isEditing, (event) => {
    const isLeaving = !isClickInside(event, row.current)
    if (isLeaving && (canBeSaved || !hasChanged)) setIsEditing(false)
  })

  function edit(entered: string) {
    if (isVerifying) return
    forget()
    setAddress(entered)
  }
  async function save() {
    const isSaved = await manager.setCurrentAddress(address).catch(() => false)
    if (isSaved) setIsEditing(false)
    else tellFailed()
  }
  const verifyAndSave = async () => (await verify(address)) && save()
  const report = reportTo('[settings] / blocksCache')

  return (
    <>
      <div ref={row} className={styles.address}>
        <Input
          inputProps={{
            'aria-label': t('setting.localCacheVerifier.title'),
            placeholder: 'Enter an IP address',
            autoFocus: true,
            readOnly: !isEditing,
            className: isEditing ? undefined : styles.atRest,
            value: address,
            onChange: ({ target }) => edit(target.value),
            onClick: () => setIsEditing(true),
            onFocus: () => setIsEditing(true),
          }}
        />
        {isVerified && hasChanged && <Note type="ok">{t('setting.localCacheVerifier.verifiedMark')}</Note>}
        {hasChanged && canBeSaved && (
          <Button onClick={() => void save().catch(report)}>
            {t('setting.localCacheVerifier.saveButton')}
          </Button>
        )}
        {canBeVerified && (
          <Button onClick={() => void verifyAndSave().catch(report)}>
            {t('setting.localCacheVerifier.verifyButton')}
          </Button>
        )}
        {isEditing && (
          <Button buttonVariant="secondary" onClick={onClose}>
            {t('setting.localCacheVerifier.cancelButton')}
          </Button>
        )}
      </div>
      <div className={styles.message}>
        {canBeVerified && !verification && (
          <Note type="error">{t('setting.localCacheVerifier.verifyURLWarning')}</Note>
        )}
        <VerificationState verification={verification} />
      </div>
    </>
  )
}

function VerificationState({ verification }: { verification: AddressCheck }) {
  if (verification?.t === 'verifying') {
    return (
      <span role="status" className={settingStyles.side}>
        <ThreeDotsLoading loadingSize="sm" />
        {t('setting.localCacheVerifier.verifying')}
      </span>
    )
  }
  if (verification?.t !== 'done' || !isLeft(verification.result)) return null
  return (
    <span role="alert">
      <Note type="error">{describe(verification.result.left)}</Note>
    </span>
  )
}

type Refusal = Extract<NonNullable<AddressCheck>, { t: 'done' }>['result'] & { _tag: 'Left' }

function describe({ load }: Refusal['left']) {
  switch (load.sign) {
    case 'LocalBlocksCacheFormatError':
      return t('setting.localCacheVerifier.error.FromAddressFormatError')
    case 'FetchErrorWithResponse':
      return (
        <RichText
          i18nKey="setting.localCacheVerifier.error.FromHTTPError"
          components={{ 1: <>{load.data.code}</> }}
        />
      )
    case 'FetchErrorNetwork':
      return t('setting.localCacheVerifier.error.FromNetwork')
    default:
      return t('setting.localCacheVerifier.error.FromSignatureMismatch')
  }
}
