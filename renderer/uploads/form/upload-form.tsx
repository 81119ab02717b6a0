import { canUploadPlainBuilds } from '../../../shared/frame/platforms.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { useQueryFeatureFlags } from '../../page-shell/data/tenant.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, NameInput, SelectInput } from '../../widgets/screen/screen.ts'
import type { PlatformPair } from '../engine/platform-hints.ts'
import type { ChannelDirective } from '../engine/upload-records.ts'
import {
  BuildTypeSection,
  Encryption,
  Files,
  SelectExistingOrNewOption,
  ReplacedBuild,
} from './form-parts.tsx'
import type { HeadBuild } from './form-parts.tsx'
import { PlatformSelect } from './platform-select.tsx'
import { changeForm, entryPointOf, isComplete, readChoice } from './upload-choice.ts'
import type { UploadChoice, UploadForm } from './upload-choice.ts'
import styles from './upload-form.module.css'
import { useEntryPointCheck } from './use-entry-point-check.ts'
import { UploadVersionSelect } from './version-select.tsx'

const TRACK_NAME_LENGTH = 80
const NAME_LENGTH = 100

interface UploadFormDialogProps {
  namespace: string
  gameId: string
  gameArchivePath: string
  /** Several for a new track, where the member chooses the platform. */
  pairs: readonly PlatformPair[]
  form: UploadForm
  onChange(change: Partial<UploadForm>): void
  track:
    | { is: 'new'; channelId: string }
    /** The upload replaces `head`, the build that the track delivers now. */
    | { is: 'existing'; id: string; head: HeadBuild | null }
  isBusy: boolean
  onUpload(choice: UploadChoice): void
  onClose(): void
}

/**
 * True if the studio only wants smart builds, or if this machine can upload no others. Uses the feature flags that are
 * already loaded, and counts missing ones as off.
 */
function useAreAllSmart(namespace: string): boolean {
  const { processInfo } = useAppVars()
  const { data } = useQueryFeatureFlags({ namespace, enabled: false })
  return !canUploadPlainBuilds(processInfo) || data?.kelvo_smartbuild_new_pricing === true
}

export function UploadFormDialog(props: UploadFormDialogProps) {
  const { namespace, gameId, gameArchivePath, pairs, form, onChange: change } = props
  const { track, isBusy, onUpload, onClose } = props
  const areAllSmart = useAreAllSmart(namespace)
  const entryPoint = entryPointOf(form)
  const canStart = useEntryPointCheck(gameArchivePath, form.pair, entryPoint)
  const isNewTrack = track.is === 'new'
  const isReady = canStart === true && isComplete(form) && (!isNewTrack || form.trackName.trim() !== '')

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
      isBusy={isBusy}
      onClose={onClose}
    >
      <div>
        {track.is === 'existing' && track.head && <ReplacedBuild head={track.head} />}
        <Files folder={gameArchivePath} entryPoint={entryPoint} hasFailed={canStart === false} />
      </div>
      {!areAllSmart && <BuildTypeSection kind={form.kind} onChange={(kind) => change({ kind })} />}
      {isNewTrack && (
        <div className={styles.pair}>
          <NameInput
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
        <SelectExistingOrNewOption
          label={t('AppComponent.uploadModal.version.label')}
          required={form.usesVersion}
          newLabel={t('AppComponent.uploadModal.version.optionNewLabel')}
          existingLabel={t('AppComponent.uploadModal.version.optionExistingLabel')}
          isExisting={form.usesVersion}
          onChange={(usesVersion) => change(changeForm.usesVersion(usesVersion))}
        />
        <SelectExistingOrNewOption
          label={t('AppComponent.uploadModal.build.label')}
          newLabel={t('AppComponent.uploadModal.build.optionNewLabel')}
          existingLabel={t('AppComponent.uploadModal.build.optionExistingLabel')}
          isExistingDisabled={!form.usesVersion}
          isExisting={form.usesBuild}
          onChange={(usesBuild) => change(changeForm.usesBuild(usesBuild))}
        />
        {form.usesVersion ? (
          <UploadVersionSelect
            namespace={namespace}
            gameId={gameId}
            value={form.version}
            onChange={(version) => change(changeForm.version(version))}
          />
        ) : (
          <NameInput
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
          <NameInput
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
