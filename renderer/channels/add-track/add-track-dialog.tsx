import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useMember } from '../../foundation/state/state.ts'
import { BuildOptionLabel } from '../../installation/installation.ts'
import type { BuildOption } from '../../installation/installation.ts'
import { useVersionList } from '../../installation-orchestration/cache/cache.ts'
import { StudioPlatformSelect } from '../../launch-options/launch-options.tsx'
import { useVersionSearch } from '../../page-shell/hooks/version-search.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, FormInput, SelectInput } from '../../widgets/screen/screen.ts'
import { offerVersions } from './build-choice.ts'
import type { TrackVersionOption } from './build-choice.ts'
import { useNewTrack } from './use-new-track.ts'

const NAME_LENGTH = 80

interface AddTrackDialogProps {
  channel: ChannelDetail
  onAddedNewTrack(): void
  onClose(): void
}

export function AddTrackDialog({ channel, onAddedNewTrack, onClose }: AddTrackDialogProps) {
  const [name, setName] = useState('')
  const [platformId, setPlatformId] = useState<number | null>(null)
  const [version, setVersion] = useState<TrackVersionOption | null>(null)
  const [build, setBuild] = useState<BuildOption | null>(null)
  const { add, isAdding, isThere } = useNewTrack({ channel, onAdded: onAddedNewTrack, onDone: onClose })

  function chooseVersion(next: TrackVersionOption | null) {
    setVersion(next)
    setBuild(null)
  }
  const isReady = name.trim() !== '' && platformId !== null
  return (
    <FormDialog
      title={t('AppComponent.track.createTrack')}
      action={t('common.add')}
      onAction={isReady ? () => void add({ name, platformId, buildId: build?.value }) : undefined}
      isBusy={isAdding}
      onClose={onClose}
    >
      <FormInput
        label={t('AppComponent.track.input.trackName')}
        required
        autoFocus
        disabled={isThere}
        placeholder={t('AppComponent.track.input.trackName.placeholder')}
        value={name}
        maxLength={NAME_LENGTH}
        onChange={({ target }) => setName(target.value)}
      />
      <StudioPlatformSelect
        disabled={isThere}
        value={platformId}
        onChange={(next) => {
          setPlatformId(next)
          chooseVersion(null)
        }}
      />
      <VersionInput channel={channel} platformId={platformId} value={version} onChange={chooseVersion} />
      <SelectInput
        label={t('AppComponent.track.build')}
        isClearable
        disabled={platformId === null}
        placeholder={t('AppComponent.track.input.build.placeholder')}
        options={version?.builds ?? []}
        value={build}
        onChange={(option) => setBuild(option as BuildOption | null)}
        formatOptionLabel={BuildOptionLabel}
      />
    </FormDialog>
  )
}

interface VersionInputProps {
  channel: ChannelDetail
  platformId: number | null
  value: TrackVersionOption | null
  onChange(version: TrackVersionOption | null): void
}

/** Typing here searches the versions in the backend. */
function VersionInput({ channel, platformId, value, onChange }: VersionInputProps) {
  const { namespace } = useMember()
  const isReady = platformId !== null
  const { list, field } = useVersionSearch(useVersionList(), { namespace, gameId: channel.game_id, isReady })
  return (
    <SelectInput<TrackVersionOption>
      {...field}
      label={t('AppComponent.track.version')}
      isClearable
      disabled={!isReady}
      placeholder={t('AppComponent.track.input.version.placeholder')}
      options={isReady ? offerVersions(list, platformId) : []}
      value={value}
      onChange={(option) => onChange(option as TrackVersionOption | null)}
    />
  )
}
