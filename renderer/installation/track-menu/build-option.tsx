import { InfoCircleIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import styles from './track-menu.module.css'

/** A build that can be chosen as the head of a track. */
export interface BuildOption {
  value: string
  label: string
  /** The build has no files that could be installed, at least not yet. */
  isEmptyBuild: boolean
}

interface Statuses {
  buildInfoStatusMap: ReadonlyMap<string, unknown>
  smartBuildStatusMap: ReadonlyMap<string, unknown>
}

/** The status of a smart build whose files have all been uploaded. */
const BUILD_UPLOADED = 1

export const offerBuilds = (
  builds: readonly { id: string; build_name: string }[],
  { buildInfoStatusMap, smartBuildStatusMap }: Statuses,
): BuildOption[] =>
  builds.map(({ id, build_name }) => ({
    value: id,
    label: build_name || id,
    isEmptyBuild:
      buildInfoStatusMap.get(id) !== 'AVAILABLE' && smartBuildStatusMap.get(id) !== BUILD_UPLOADED,
  }))

export const BuildOptionLabel = ({ label, isEmptyBuild }: Pick<BuildOption, 'label' | 'isEmptyBuild'>) =>
  isEmptyBuild ? (
    <span className={styles.bad} title={t('AppComponent.updateHeadTrack.tooltip.emptyBuild')}>
      {label} <InfoCircleIcon size={14} />
    </span>
  ) : (
    label
  )
