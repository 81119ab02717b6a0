/** The parts of the upload form. */
import type { ReactNode } from 'react'

import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import { buildName, formatDatetime } from '../../foundation/dates/dates.ts'
import { removeWhitespace } from '../../foundation/helpers/helpers.ts'
import { WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  Checkbox,
  ErrorMessage,
  InfoTooltipIcon,
  Input,
  InputLabel,
  RadioButton,
  RadioGroup,
} from '../../widgets/screen/screen.ts'
import type { UploadKind } from '../engine/upload-records.ts'
import type { UploadForm } from './upload-choice.ts'
import styles from './upload-form.module.css'

export type HeadBuild = Pick<BuildComplete, 'id' | 'build_name' | 'created_at'>

const Fact = ({ name, children }: { name: ReactNode; children: ReactNode }) => (
  <dl className={styles.facts}>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </dl>
)

export const ReplacedBuild = ({ head }: { head: HeadBuild }) => (
  <>
    <div className={styles.replaced}>
      <WarningOutlineIcon size={20} className={styles.sign} />
      <div>
        <p>{t('AppComponent.overview.uploadModal.existingBuildSection.heading')}</p>
        <Fact name={t('AppComponent.overview.uploadModal.existingBuildSection.label.build')}>
          {buildName(head)}
        </Fact>
        <Fact name={t('AppComponent.overview.uploadModal.existingBuildSection.label.date')}>
          {formatDatetime(head.created_at)}
        </Fact>
      </div>
    </div>
    <p className={styles.to}>{t('AppComponent.overview.uploadModal.existingBuildSection.footer')}</p>
  </>
)

export const Files = ({
  folder,
  entryPoint,
  hasFailed,
}: {
  folder: string
  entryPoint: string
  hasFailed: boolean
}) => (
  <div className={styles.files}>
    <Fact name={t('AppComponent.uploadModal.uploadFolder.label')}>{folder}</Fact>
    {hasFailed && <ErrorMessage message={t('AppComponent.overview.uploadModal.error.entryPoint')} />}
    <Fact name={t('AppComponent.uploadModal.executableFile.label')}>{entryPoint || '-'}</Fact>
  </div>
)

export const BuildTypeSection = ({
  kind,
  onChange,
}: {
  kind: UploadKind
  onChange(kind: UploadKind): void
}) => (
  <div>
    <InputLabel required label={t('AppComponent.overview.uploadModal.buildType')} />
    <RadioGroup name={t('AppComponent.overview.uploadModal.buildType')} className={styles.choices}>
      <RadioButton
        checked={kind === 'smartbuild'}
        onChange={() => onChange('smartbuild')}
        label={t('AppComponent.overview.uploadModal.buildType.smartbuild')}
      />
      <RadioButton
        checked={kind === 'buildinfo'}
        onChange={() => onChange('buildinfo')}
        label={t('AppComponent.overview.uploadModal.buildType.legacyBuild')}
      />
    </RadioGroup>
  </div>
)

interface SelectExistingOrNewOptionProps {
  label: string
  required?: boolean
  newLabel: string
  existingLabel: string
  isExisting: boolean
  isExistingDisabled?: boolean
  onChange(isExisting: boolean): void
}

export const SelectExistingOrNewOption = (props: SelectExistingOrNewOptionProps) => (
  <div>
    <InputLabel label={props.label} required={props.required ?? false} />
    <RadioGroup name={props.label} className={styles.stacked}>
      <RadioButton
        checked={!props.isExisting}
        onChange={() => props.onChange(false)}
        label={props.newLabel}
      />
      <RadioButton
        checked={props.isExisting}
        isDisabled={props.isExistingDisabled ?? false}
        onChange={() => props.onChange(true)}
        label={props.existingLabel}
      />
    </RadioGroup>
  </div>
)

interface EncryptionProps extends Pick<UploadForm, 'isEncrypted' | 'encryptionKey'> {
  onChange(change: Partial<UploadForm>): void
}

export function Encryption({ isEncrypted, encryptionKey, onChange }: EncryptionProps) {
  return (
    <>
      <div className={styles.encryption}>
        <Checkbox
          label="Encrypted build?"
          checked={isEncrypted}
          onChange={(value) => onChange({ isEncrypted: value })}
        />
        <InfoTooltipIcon
          tooltipId="encryptionKeyTooltip"
          size={16}
          content={t('AppComponent.overview.uploadModal.tooltip.encryptionKey')}
        />
      </div>
      {isEncrypted && (
        <Input
          inputLabel={<InputLabel label={t('AppComponent.overview.uploadModal.label.encryptionKey')} />}
          inputProps={{
            type: 'password',
            autoComplete: 'off',
            placeholder: t('AppComponent.overview.uploadModal.placeholder.encryptionKey'),
            value: encryptionKey,
            onChange: (event) => onChange({ encryptionKey: removeWhitespace(event.target.value) }),
          }}
        />
      )}
    </>
  )
}
