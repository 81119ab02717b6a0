/*
 * Shows a hitch in three sections: video, context and bottleneck analysis. The list row fills in
 * what it can at once, while `useHitch` fetches the details for the video address, the coordinates
 * and the thread times. Until they arrive, placeholders keep the sections filled. After a failure,
 * the video section offers a retry that refetches the details for all three sections.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import type { Bottleneck, HitchListItem } from '../../../shared/api/hitches/records.ts'
import { useMember } from '../../foundation/state/state.ts'
import { LightBulbIcon } from '../../icons/app/app-icons.ts'
import { VideoIcon } from '../../icons/core/core-icons.ts'
import { useHitch } from '../../page-shell/data/replies/hitches.ts'
import { t } from '../../texts/texts.ts'
import { FailedState } from '../../widgets/screen/screen.ts'
import { BottleneckBadge } from '../marks.tsx'
import { Clip } from './clip.tsx'
import { HitchContext } from './hitch-context.tsx'
import styles from './inspector.module.css'
import { StatUnitBarChart } from './thread-bars.tsx'

interface HitchInspectorProps {
  gameId: string
  /** The hitch from the list, shown at once. This component loads the remaining details. */
  hitchListItem: HitchListItem
  /** Whether ids are links to their pages. */
  hasLinks?: boolean
}

/** The details of a hitch: the video, when and where it happened, and which thread was slow. */
export function HitchInspector({ gameId, hitchListItem, hasLinks = false }: HitchInspectorProps) {
  const { namespace } = useMember()
  // Loaded details take precedence over an error in the video and analysis sections, since both
  // check `hitch` first.
  const { data: hitch, error, refetch } = useHitch({ namespace, gameId, hitchId: hitchListItem.id })
  // Read from the list row, not from the loaded details, so the badge is there from the first
  // render.
  const { bottleneck } = hitchListItem
  // `Clip` decides only when it mounts whether its address is empty, and it remembers a playback
  // error. Its key is therefore the address: another hitch's video gets a fresh player instead of
  // the old "unavailable" state. In the analysis section, the three waiting bars disappear on an
  // error, which leaves only the title and the badge.
  return (
    <div className={styles.inspector}>
      <div className={styles.sections}>
        <Section title={t('hitchReporter.inspector.videoSection')}>
          {hitch ? (
            <Clip key={hitch.video_download_url} address={hitch.video_download_url} />
          ) : error ? (
            <div className={styles.picture}>
              <FailedState title={t('hitchReporter.error.loadFailed')} onRefresh={() => void refetch()} />
            </div>
          ) : (
            <div className={clsx(styles.picture, styles.isComing)}>
              <VideoIcon size={24} isUseDefaultColor={false} />
            </div>
          )}
        </Section>
        <Section title={t('hitchReporter.inspector.context')}>
          <HitchContext
            gameId={gameId}
            row={hitchListItem}
            hitch={hitch}
            isLost={error !== null}
            hasLinks={hasLinks}
          />
        </Section>
        <Section
          title={t('hitchReporter.inspector.bottleneckAnalysis')}
          mark={bottleneck && <BottleneckBadge bottleneck={bottleneck} />}
        >
          {hitch ? (
            <>
              <StatUnitBarChart
                gameThreadMs={hitch.game_thread_ms}
                renderThreadMs={hitch.render_thread_ms}
                gpuMs={hitch.gpu_ms}
              />
              {bottleneck && <Insight bottleneck={bottleneck} />}
            </>
          ) : (
            !error && [1, 2, 3].map((bar) => <div key={bar} className={clsx(styles.bar, styles.isComing)} />)
          )}
        </Section>
      </div>
    </div>
  )
}

/**
 * `mark` sits inside the heading, next to the title; an empty or missing bottleneck renders
 * nothing there.
 */
const Section = ({ title, mark, children }: { title: string; mark?: ReactNode; children: ReactNode }) => (
  <section className={styles.section}>
    <h3 className={styles.title}>
      {title}
      {mark}
    </h3>
    {children}
  </section>
)

/**
 * Functions rather than finished texts, so that `t` runs when an insight renders and not once when
 * the module loads. The `Record` type requires an entry for each `Bottleneck`, so a new value
 * fails type checking until it has a text here.
 */
const insights: Record<Bottleneck, () => string> = {
  GameThread: () =>
    t('hitchReporter.inspector.insightGameThread', {
      defaultValue:
        'High GameThread time often indicates expensive Blueprint tick logic, physics, or AI updates at this location.',
    }),
  RenderThread: () =>
    t('hitchReporter.inspector.insightRenderThread', {
      defaultValue:
        'High RenderThread time suggests costly draw calls, shadow computation, or complex materials.',
    }),
  GPU: () =>
    t('hitchReporter.inspector.insightGpu', {
      defaultValue:
        'High GPU time points to complex shaders, overdraw, fillrate limitations, or VRAM pressure.',
    }),
}

/**
 * Rendered only once the details are loaded and the row has a bottleneck. The same value picks
 * both the text and the class for the thread, so the stylesheet needs a class of that name.
 */
const Insight = ({ bottleneck }: { bottleneck: Bottleneck }) => (
  <p className={clsx(styles.insight, styles[bottleneck])}>
    <LightBulbIcon size={16} />
    {insights[bottleneck]()}
  </p>
)
