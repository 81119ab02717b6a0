import { useId, useState } from 'react'
import type { ReactNode } from 'react'

import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import { buildName, formatDatetime } from '../../foundation/dates/dates.ts'
import { removeWhitespace } from '../../foundation/helpers/helpers.ts'
import { WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { useQueryFeatureFlags } from '../../page-shell/data/tenant.ts'
import { t } from '../../texts/texts.ts'
import { Checkbox } from '../../widgets/app/checkbox.tsx'
import { ErrorMessage, Input, InputLabel } from '../../widgets/app/input.tsx'
import { Radio } from '../../widgets/app/radio.tsx'
import { SelectInput } from '../../widgets/app/select-input.tsx'
import { InfoTooltipIcon } from '../../widgets/corelib/tooltip.tsx'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { choosePlatform } from '../engine/platform-hints.ts'
import type { PlatformPair } from '../engine/platform-hints.ts'
import type { ChannelDirective, UploadKind } from '../engine/upload-records.ts'
import { PlatformSelect } from './platform-select.tsx'
import { changeForm, entryPointOf, isComplete, readChoice, startForm } from './upload-choice.ts'
import type { UploadChoice, UploadForm } from './upload-choice.ts'
import styles from './upload-form.module.css'
import { useEntryPointCheck } from './use-entry-point-check.ts'
import { VersionSelect } from './version-select.tsx'

const TRACK_NAME_LENGTH = 80
const NAME_LENGTH = 100

export type HeadBuild = Pick<BuildComplete, 'id' | 'build_name' | 'created_at'>

interface UploadFormDialogProps {
  namespace: string
  gameId: string
  gameArchivePath: string
  /** Several for a new track, whose platform the member chooses. */
  pairs: readonly PlatformPair[]
  kind: UploadKind
  track:
    | { is: 'new'; channelId: string }
    /** The build that it delivers now is about to be replaced. */
    | { is: 'existing'; id: string; head: HeadBuild | null }
  onUpload(choice: UploadChoice): void
  onClose(): void
}

/** What the studio has switched on is known by now, or counts as off. */
function useAreAllSmart(namespace: string): boolean {
  const { data } = useQueryFeatureFlags({ namespace, enabled: false })
  return data?.kelvo_smartbuild_new_pricing === true
}

export function UploadFormDialog(props: UploadFormDialogProps) {
  const { namespace, gameId, gameArchivePath, pairs, track, onUpload, onClose } = props
  const areAllSmart = useAreAllSmart(namespace)
  const [form, setForm] = useState(() => startForm(choosePlatform(pairs), props.kind))
  const change = (next: Partial<UploadForm>) => setForm((current) => ({ ...current, ...next }))

  const entryPoint = entryPointOf(form)
  const canStart = useEntryPointCheck(gameArchivePath, form.pair, entryPoint)
  const isNewTrack = track.is === 'new'
  const isReady = canStart === true && isComplete(form) && (!isNewTrack || form.trackName !== '')

  function upload() {
    const directive: ChannelDirective =
      track.is === 'new'
        ? { type: 'new', name: form.trackName, channelId: track.channelId }
        : { type: 'existing', data: { id: track.id } }
    const choice = readChoice(areAllSmart ? { ...form, kind: 'smartbuild' } : form, directive)
    if (choice) onUpload(choice)
  }

  return (
    <FormDialog
      title={t('AppComponent.overview.uploadModal.header')}
      action={t('AppComponent.overview.uploadModal.buttons.upload')}
      onAction={isReady ? upload : undefined}
      onClose={onClose}
    >
      <div>
        {track.is === 'existing' && track.head && <ReplacedBuild head={track.head} />}
        <Files folder={gameArchivePath} entryPoint={entryPoint} hasFailed={canStart === false} />
      </div>
      {!areAllSmart && <BuildTypeChoice kind={form.kind} onChange={(kind) => change({ kind })} />}
      {isNewTrack && (
        <div className={styles.pair}>
          <NameField
            label={t('AppComponent.renameTrackDialog.input.trackName')}
            required
            placeholder={t('AppComponent.renameTrackDialog.input.trackName.placeholder')}
            maxLength={TRACK_NAME_LENGTH}
            value={form.trackName}
            onChange={(trackName) => change({ trackName })}
          />
          <PlatformSelect
            pairs={pairs}
            value={form.pair}
            onChange={(pair) => change(changeForm.pair(pair))}
          />
        </div>
      )}
      <div className={styles.pair}>
        <NewOrExisting
          label={t('AppComponent.uploadModal.version.label')}
          required={form.usesVersion}
          newLabel={t('AppComponent.uploadModal.version.optionNewLabel')}
          existingLabel={t('AppComponent.uploadModal.version.optionExistingLabel')}
          isExisting={form.usesVersion}
          onChange={(usesVersion) => change(changeForm.usesVersion(usesVersion))}
        />
        <NewOrExisting
          label={t('AppComponent.uploadModal.build.label')}
          newLabel={t('AppComponent.uploadModal.build.optionNewLabel')}
          existingLabel={t('AppComponent.uploadModal.build.optionExistingLabel')}
          isExistingDisabled={!form.usesVersion}
          isExisting={form.usesBuild}
          onChange={(usesBuild) => change(changeForm.usesBuild(usesBuild))}
        />
        {form.usesVersion ? (
          <VersionSelect
            namespace={namespace}
            gameId={gameId}
            withUploading={isNewTrack}
            value={form.version}
            onChange={(version) => change(changeForm.version(version))}
          />
        ) : (
          <NameField
            label={t('AppComponent.uploadModal.version.input.label')}
            placeholder={t('AppComponent.uploadModal.input.select.version.placeholder')}
            maxLength={NAME_LENGTH}
            value={form.versionName}
            onChange={(versionName) => change({ versionName })}
          />
        )}
        {form.usesBuild ? (
          <SelectInput
            label={t('AppComponent.uploadModal.build.existing.label')}
            placeholder={t('AppComponent.uploadModal.input.build.placeholder')}
            options={(form.version?.builds ?? []).filter(
              ({ build }) => build.platform_id === form.pair?.platform.id,
            )}
            value={form.build}
            onChange={(build) => change({ build: build as UploadForm['build'] })}
          />
        ) : (
          <NameField
            label={t('AppComponent.uploadModal.build.input.label')}
            placeholder={t('AppComponent.uploadModal.input.select.build.placeholder')}
            maxLength={NAME_LENGTH}
            value={form.buildName}
            onChange={(name) => change({ buildName: name })}
          />
        )}
      </div>
      <Encryption isEncrypted={form.isEncrypted} encryptionKey={form.encryptionKey} onChange={change} />
    </FormDialog>
  )
}

const Fact = ({ name, children }: { name: ReactNode; children: ReactNode }) => (
  <dl className={styles.facts}>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </dl>
)

const ReplacedBuild = ({ head }: { head: HeadBuild }) => (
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

const Files = ({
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

const BuildTypeChoice = ({ kind, onChange }: { kind: UploadKind; onChange(kind: UploadKind): void }) => (
  <div>
    <InputLabel required label={t('AppComponent.overview.uploadModal.buildType')} />
    <div role="radiogroup" className={styles.choices}>
      <Radio
        checked={kind === 'smartbuild'}
        onClick={() => onChange('smartbuild')}
        label={t('AppComponent.overview.uploadModal.buildType.smartbuild')}
      />
      <Radio
        checked={kind === 'buildinfo'}
        onClick={() => onChange('buildinfo')}
        label={t('AppComponent.overview.uploadModal.buildType.legacyBuild')}
      />
    </div>
  </div>
)

interface NewOrExistingProps {
  label: string
  required?: boolean
  newLabel: string
  existingLabel: string
  isExisting: boolean
  isExistingDisabled?: boolean
  onChange(isExisting: boolean): void
}

const NewOrExisting = (props: NewOrExistingProps) => (
  <div>
    <InputLabel label={props.label} required={props.required ?? false} />
    <div role="radiogroup" aria-label={props.label} className={styles.stacked}>
      <Radio checked={!props.isExisting} onClick={() => props.onChange(false)} label={props.newLabel} />
      <Radio
        checked={props.isExisting}
        disabled={props.isExistingDisabled ?? false}
        onClick={() => props.onChange(true)}
        label={props.existingLabel}
      />
    </div>
  </div>
)

interface NameFieldProps {
  label: string
  required?: boolean
  placeholder: string
  maxLength: number
  value: string
  onChange(value: string): void
}

const NameField = ({ label, required = false, maxLength, value, placeholder, onChange }: NameFieldProps) => (
  <Input
    inputLabel={<InputLabel label={label} required={required} count={value.length} maxLength={maxLength} />}
    inputProps={{ placeholder, maxLength, value, onChange: (event) => onChange(event.target.value) }}
  />
)

interface EncryptionProps extends Pick<UploadForm, 'isEncrypted' | 'encryptionKey'> {
  onChange(change: Partial<UploadForm>): void
}

function Encryption({ isEncrypted, encryptionKey, onChange }: EncryptionProps) {
  const labelId = useId()
  return (
    <>
      <div className={styles.encryption}>
        <Checkbox
          aria-labelledby={labelId}
          value={isEncrypted}
          onClick={() => onChange({ isEncrypted: !isEncrypted })}
        />
        <span id={labelId}>Encrypted build?</span>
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
