import { useState } from 'react'

import { useAddTrackBuild } from '../../page-shell/data/tracks.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, SelectInput } from '../../widgets/screen/screen.ts'
import { GameInstallationPlatformInfo } from '../card/line.tsx'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import { manifestOf } from '../card-builds.ts'
import type { CardInstallation } from '../card-builds.ts'
import { BuildOptionLabel } from './build-option.tsx'
import type { BuildOption } from './build-option.tsx'
import { useTrackChangeEnding } from './track-change.ts'
import { useHeadCandidates } from './use-head-candidates.ts'
import { usePlatformOf } from './use-platform-of.ts'
import { VersionSelect } from './version-select.tsx'
import type { VersionOption } from './version-select.tsx'

/** The track's current head, even if another build is installed here. */
function readGiven({ destination: head }: CardInstallation) {
  if (!head) return { version: null, build: null }
  const { id, build_name } = head.build
  return {
    version: { value: head.version.id, label: head.version.version_string },
    build: { value: id, label: build_name || id, isEmptyBuild: manifestOf(head) === null },
  }
}

export function UpdateHeadTrackDialog(props: TrackDialogProps) {
  const { track, installation, onClose } = props
  const [given] = useState(() => readGiven(installation))
  const [version, setVersion] = useState<VersionOption | null>(given.version)
  const [build, setBuild] = useState<BuildOption | null>(given.build)
  const { mutate, isLoading } = useAddTrackBuild()
  const ending = useTrackChangeEnding(props)
  const platform = usePlatformOf(track)
  const { namespace, game } = installation.gameInfo
  const candidates = useHeadCandidates({ namespace, gameId: game.id, version, platformId: track.platform_id })

  const before = track.builds[0]?.build_id

  const save = ({ value: build_id }: BuildOption) =>
    void mutate(
      { namespace, gameId: game.id, trackId: track.id, before, build_id },
      ending(t('AppComponent.updateHeadTrack.toast.success')),
    )

  return (
    <FormDialog
      title={
        given.build
          ? t('AppComponent.updateHeadTrack.title')
          : t('InstallationView.updateHeadDialogTitle.selectHeadBuild')
      }
      action={t('common.update')}
      onAction={build && build.value !== before ? () => save(build) : undefined}
      isBusy={isLoading}
      onClose={onClose}
    >
      <SelectInput
        label={t('AppComponent.changeHeadTrack.platform')}
        required
        disabled
        placeholder={t('AppComponent.changeHeadTrack.input.platform.placeholder')}
        value={platform && { label: platform.platformName, value: track.platform_id }}
        formatOptionLabel={() => platform && <GameInstallationPlatformInfo {...platform} />}
      />
      <VersionSelect
        namespace={namespace}
        gameId={game.id}
        platformId={track.platform_id}
        value={version}
        onChange={(next) => {
          setVersion(next)
          setBuild(null)
        }}
      />
      <SelectInput
        label={t('AppComponent.changeHeadTrack.build')}
        required
        isLoading={candidates.isLoading}
        placeholder={t('AppComponent.changeHeadTrack.input.build.placeholder')}
        options={candidates.options}
        value={build}
        onChange={(option) => setBuild(option as BuildOption | null)}
        formatOptionLabel={BuildOptionLabel}
      />
    </FormDialog>
  )
}
