import clsx from 'clsx'

import { t } from '../../texts/texts.ts'
import { Milliseconds } from '../marks.tsx'
import styles from './thread-bars.module.css'

interface StatUnitBarChartProps {
  gameThreadMs: number
  renderThreadMs: number
  gpuMs: number
  targetFps?: number
}

/** Shows how long each thread took for a frame, compared with the time available at `targetFps`. */
export function StatUnitBarChart({ targetFps = 30, ...times }: StatUnitBarChartProps) {
  const budgetMs = targetFps > 0 ? 1000 / targetFps : 33.33
  const threads = [
    { name: 'GameThread', look: styles.game, ms: times.gameThreadMs },
    { name: 'RenderThread', look: styles.render, ms: times.renderThreadMs },
    { name: 'GPU / RHI', look: styles.gpu, ms: times.gpuMs },
  ]
  const longestMs = Math.max(budgetMs, ...threads.map(({ ms }) => ms))
  return (
    <div>
      <p className={styles.head}>
        <span>{t('hitchReporter.statUnit.title')}</span>
        <span>{t('hitchReporter.statUnit.budget', { budget: budgetMs.toFixed(1), fps: targetFps })}</span>
      </p>
      <ul>
        {threads.map(({ name, look, ms }) => (
          <li key={name} className={clsx(styles.thread, look, ms > budgetMs && styles.isOver)}>
            <span>{name}</span>
            <span className={styles.track}>
              {ms > 0 && <span className={styles.bar} style={{ width: `${(ms / longestMs) * 100}%` }} />}
            </span>
            <span className={styles.time}>
              <Milliseconds value={ms.toFixed(1)} />
            </span>
          </li>
        ))}
      </ul>
    </div>
  )
}
