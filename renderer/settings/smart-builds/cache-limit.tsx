import { useState } from 'react'

import { MaximumSelectOptions } from '../../../shared/frame/settings.ts'
import type { PurgeSetting } from '../../../shared/frame/settings.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { smartBuildManagerProxy } from '../../foundation/proxies/proxies.ts'
import { optionsPeriodFor12HourClock } from '../../installation-orchestration/automation/automation.ts'
import { t } from '../../texts/texts.ts'
import {
  FormInput,
  InfoTooltipIcon,
  Select,
  SelectionStyles,
  SettingLine,
  Switch,
  TimeInput,
} from '../../widgets/screen/screen.ts'
import { useSaveSettings } from '../save-settings.ts'
import { readGigabytes, readPurgeSetting, toPurgeSetting } from './purge-schedule.ts'
import type { PurgeEntry } from './purge-schedule.ts'
import styles from './smart-builds.module.css'

/** Starts or stops the scheduled clean-up, which reads its times from the stored settings. */
const followSchedule = ({ selectedOption }: PurgeSetting) =>
  selectedOption === MaximumSelectOptions['maximum-size']
    ? smartBuildManagerProxy.initiateMaximumSchedulerManagement()
    : smartBuildManagerProxy.stopMaximumSchedulerManagement()

const report = reportTo('[settings] / cacheLimit')

function usePurgeEntry(stored: PurgeSetting) {
  const { save } = useSaveSettings()
  const [entry, setEntry] = useState(() => readPurgeSetting(stored))
  /** Used as a key: after a failure, the time fields are created again, because they keep their own text. */
  const [failures, setFailures] = useState(0)

  async function change(part: Partial<PurgeEntry>): Promise<void> {
    const changed = { ...entry, ...part }
    setEntry(changed)
    const setting = toPurgeSetting(changed)
    if (await save({ smartBuildSchedulePurgeManagement: setting })) return followSchedule(setting)
    setEntry(readPurgeSetting(stored))
    setFailures((count) => count + 1)
  }
  return { entry, failures, change: (part: Partial<PurgeEntry>) => void change(part).catch(report) }
}

interface NameWithHelpProps {
  id: string
  name: string
  help: string
}

const NameWithHelp = ({ id, name, help }: NameWithHelpProps) => (
  <span className={styles.name}>
    {name}
    <InfoTooltipIcon isHelp tooltipId={id} content={help} size={16} color={styles.help} />
  </span>
)

/** The maximum size of the cache, and the time of day at which it is cut back to that size. */
export function CacheLimit({ stored }: { stored: PurgeSetting }) {
  const { entry, failures, change } = usePurgeEntry(stored)
  const { isLimited, gigabytes, time } = entry
  const name = t('AppComponent.localCacheSmartBuild.limitCacheStorage')

  /** Ignores calls without a change, since time fields also report their initial value. */
  const changeTime = (part: 'hour' | 'minute') => (text: string) => {
    if (text !== '' && text !== time[part]) change({ time: { ...time, [part]: text } })
  }
  function enterSize(text: string) {
    const size = readGigabytes(text)
    if (size !== null) change({ gigabytes: size })
  }
  return (
    <>
      <SettingLine
        hasField
        name={
          <NameWithHelp
            id="limitCacheStorage"
            name={name}
            help={t('setting.localCacheSmartBuild.tooltipMaximumSize')}
          />
        }
      >
        <FormInput
          type="number"
          aria-label="Maximum size"
          className={styles.size}
          min={1}
          max={1000}
          step="any"
          unitHelper={t('setting.localCacheSmartBuild.gb')}
          value={gigabytes}
          disabled={!isLimited}
          onChange={({ target }) => enterSize(target.value)}
        />
        <Switch aria-label={name} checked={isLimited} onChange={() => change({ isLimited: !isLimited })} />
      </SettingLine>
      {isLimited && (
        <SettingLine
          hasField
          name={
            <NameWithHelp
              id="clearingSchedule"
              name={t('setting.localCacheSmartBuild.clearingSchedule')}
              help={t('setting.localCacheSmartBuild.scheduleManagementTooltip')}
            />
          }
        >
          <div key={failures} className={styles.time}>
            <TimeInput name="Hour" min={0} max={11} initialValue={time.hour} onChange={changeTime('hour')} />
            :
            <TimeInput
              name="Minute"
              min={0}
              max={59}
              initialValue={time.minute}
              onChange={changeTime('minute')}
            />
            <Select
              name="AM or PM"
              className={styles.period}
              selectionClassName={SelectionStyles.bordered}
              options={optionsPeriodFor12HourClock}
              value={time.period}
              onChange={(period) => change({ time: { ...time, period } })}
            />
          </div>
        </SettingLine>
      )}
    </>
  )
}
