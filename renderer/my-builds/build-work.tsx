import { isRight } from '../../shared/core/result.ts'
import type { SmartBuildProgress } from '../../shared/installers/smart-build-channels.ts'
import { formatBytes } from '../../shared/text/sizes.ts'
import { useTask } from '../foundation/hooks/hooks.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { PauseIcon, PlayIcon } from '../icons/core/core-icons.ts'
import { addSavedProgress } from '../installation-orchestration/installation-orchestration.ts'
import type { BuildState, Watch } from '../installation-orchestration/installation-orchestration.ts'
import {
  installationErrorMap,
  tellRefusal,
  useInstallationEngine,
  useNews,
} from '../installation/installation.ts'
import type { InstallationEngine } from '../installation/installation.ts'
import { t } from '../texts/texts.ts'
import {
  Button,
  ButtonSize,
  ButtonVariant,
  Progress,
  ProgressFillClassNames,
} from '../widgets/screen/screen.ts'
import type { MyBuild } from './my-build.ts'
import styles from './my-builds.module.css'
import { describePlainWork, describeSmartWork } from './work.ts'
import type { Work } from './work.ts'

/** Only this is drawn at every word of an installer. */
export const BuildWork = ({ my }: { my: MyBuild }) =>
  my.control.smartBuildBinding ? (
    <SmartBuildInstallationStatusView my={my} />
  ) : (
    <InstallationStatusView my={my} />
  )

function InstallationStatusView({ my }: { my: MyBuild }) {
  const { state } = my.installed
  const { controlId } = my.control.binding
  const news = useInstallationEngine()?.news
  const installation = useNews(news?.installation, controlId)
  const verification = useNews(state === 'verifying' ? news?.verification : undefined, controlId)
  const work = describePlainWork(state, installation, verification)
  return work && <StatusLine {...work} my={my} />
}

/** The tool speaks of each kind of work on a channel of its own. */
const CHANNELS: Partial<Record<BuildState, keyof InstallationEngine['news']>> = {
  downloading: 'smartDownload',
  staging: 'smartStaging',
  verifying: 'smartVerify',
  repairing: 'smartRepair',
}

function SmartBuildInstallationStatusView({ my }: { my: MyBuild }) {
  const { state, smartState } = my.installed
  const { binding, smartBuildBinding } = my.control
  const news = useInstallationEngine()?.news
  const channel = CHANNELS[state]
  const watch = channel && (news?.[channel] as Watch<SmartBuildProgress> | undefined)
  const heard = useNews(watch, binding.controlId)
  const isDownload = state === 'downloading' || state === 'paused' || state === 'cut off'
  const progress = isDownload ? addSavedProgress(smartBuildBinding?.progress ?? null, heard) : heard
  const work = describeSmartWork(state, smartState.onqueue, progress)
  return work && <StatusLine {...work} my={my} />
}

const percentOf = (share: number) => `${Math.round(100 * share)}%`

function StatusLine({ text, share, rate, my }: Work & { my: MyBuild }) {
  const { isPaused, canPause, canResume } = describeTransfer(my)
  return (
    <>
      <div className={styles.work}>
        <div className={styles.workText}>
          <b>{text}</b>
          {share !== null && percentOf(share)}
          {Boolean(rate) && <span>{`${formatBytes(rate!)}/s`}</span>}
        </div>
        {share !== null && (
          <Progress
            percentage={share}
            fillClassName={isPaused ? ProgressFillClassNames.paused : ProgressFillClassNames.defaultFill}
          />
        )}
      </div>
      {/* Nothing has come yet that could be paused while the share is unknown. */}
      {canPause && share !== null && <Pause my={my} />}
      {canResume && <Resume my={my} />}
    </>
  )
}

function describeTransfer({ installed, actions }: MyBuild) {
  const { state, smartState } = installed
  const isPaused = state === 'paused' || state === 'cut off'
  return {
    isPaused,
    canPause: state === 'downloading' && !smartState.onqueue && actions.includes('pause'),
    canResume: isPaused && !smartState.onqueue && actions.includes('resume'),
  }
}

const look = { buttonVariant: ButtonVariant.text, buttonSize: ButtonSize.small }

function Pause({ my: { control } }: { my: MyBuild }) {
  const engine = useInstallationEngine()
  const { isBusy, run } = useTask()
  return (
    <Button
      {...look}
      title={t('common.pause')}
      icon={<PauseIcon size={14} color="currentColor" />}
      disabled={isBusy}
      onClick={() => run(async () => engine?.actionApis.doPause(control))}
    />
  )
}

function Resume({ my }: { my: MyBuild }) {
  const engine = useInstallationEngine()
  const notify = useNotify()
  const { isBusy, run } = useTask()
  const { binding } = my.control

  async function resume() {
    const resumed = await engine?.actionApis.doResume({ binding })
    if (!resumed) return
    if (isRight(resumed)) installationErrorMap.clearError(binding.controlId)
    tellRefusal({ notify }, 'The download cannot go on', resumed)
  }
  return (
    <Button
      {...look}
      title={t('common.resume')}
      icon={<PlayIcon size={16} color="currentColor" />}
      disabled={isBusy}
      onClick={() => run(resume)}
    />
  )
}
