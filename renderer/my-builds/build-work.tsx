import { isRight } from '../../shared/core/result.ts'
import { formatShare } from '../../shared/text/numbers.ts'
import { formatBytes } from '../../shared/text/sizes.ts'
import { useTask } from '../foundation/hooks/hooks.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { PauseIcon, PlayIcon } from '../icons/core/core-icons.ts'
import {
  installationErrorMap,
  tellRefusal,
  useInstallationEngine,
  useControlNews,
  useSmartNews,
} from '../installation/installation.ts'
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

/** Progress events redraw only this part of the row. */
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
  const installation = useControlNews(news?.installation, controlId)
  const verification = useControlNews(state === 'verifying' ? news?.verification : undefined, controlId)
  const work = describePlainWork(state, installation, verification)
  return work && <StatusLine {...work} my={my} />
}

function SmartBuildInstallationStatusView({ my }: { my: MyBuild }) {
  const { state, smartState } = my.installed
  const { binding, smartBuildBinding } = my.control
  const savedProgress = smartBuildBinding?.progress ?? null
  const news = useSmartNews({ controlId: binding.controlId, state, savedProgress })
  const work = describeSmartWork(state, smartState.onqueue, news)
  return work && <StatusLine {...work} my={my} />
}

function StatusLine({ text, share, rate, my }: Work & { my: MyBuild }) {
  const { isPaused, canPause, canResume } = describeTransfer(my)
  return (
    <>
      <div className={styles.work}>
        <div className={styles.workText}>
          <b>{text}</b>
          {share !== null && formatShare(share)}
          {Boolean(rate) && <span>{`${formatBytes(rate!)}/s`}</span>}
        </div>
        {share !== null && (
          <Progress
            percentage={share}
            fillClassName={isPaused ? ProgressFillClassNames.paused : ProgressFillClassNames.defaultFill}
          />
        )}
      </div>
      {/* While the progress is unknown, there is no download yet that could be paused. */}
      {canPause && share !== null && <Pause my={my} />}
      {canResume && <Resume my={my} />}
    </>
  )
}

function describeTransfer({ installed, actions }: MyBuild) {
  const { state, smartState } = installed
  const isPaused = state === 'paused' || state === 'cut off' || state === 'half repaired'
  const isComing = state === 'downloading' || state === 'repairing'
  return {
    isPaused,
    canPause: isComing && !smartState.onqueue && actions.includes('pause'),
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
    tellRefusal({ notify }, 'The download cannot be resumed', resumed)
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
