import { useEffect, useState } from 'react'

import type { BandwidthSetting } from '../../../shared/frame/settings.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { changeAppSetting } from '../../foundation/state/state.ts'
import { limitDownloadSpeed } from '../../installation-orchestration/installation-orchestration.ts'
import { t } from '../../texts/texts.ts'
import { Input, Note, Select, SelectionStyles, SettingRow, Switch } from '../../widgets/screen/screen.ts'
import { useSaveSettings } from '../save-settings.ts'
import styles from './downloads.module.css'
import {
  dropUnfinishedLimit,
  inKilobytes,
  isTooSmall,
  NO_LIMIT,
  NOTHING_ENTERED,
  readLimit,
  toSetting,
} from './speed-limits.ts'
import type { Limit } from './speed-limits.ts'

const units = (['KB/s', 'MB/s', 'GB/s'] as const).map((unit) => ({ value: unit, label: unit }))
const MAXIMUM_DIGITS = 15

const report = reportTo('[settings] / speedLimit')

interface SettingBandwidthLimitProps {
  speed: BandwidthSetting | null
}

export function SettingBandwidthLimit({ speed }: SettingBandwidthLimitProps) {
  const limit = readLimit(speed)
  const { tellSaved, tellFailed } = useSaveSettings()
  useEffect(() => () => void dropUnfinishedLimit().catch(report), [])

  /** Restores the stored setting if the downloader refuses the limit. */
  async function applyLimit(kilobytes: number): Promise<boolean> {
    try {
      await limitDownloadSpeed(kilobytes)
      return true
    } catch (error) {
      report(error)
      await changeAppSetting({ speedSetting: speed })
      return false
    }
  }
  async function change(speedSetting: BandwidthSetting, kilobytes: number, notice: string): Promise<boolean> {
    const isChanged = (await changeAppSetting({ speedSetting })) && (await applyLimit(kilobytes))
    if (isChanged) tellSaved(notice)
    else tellFailed()
    return isChanged
  }
  /** Switches the limit on. It has no effect until the member enters a number. */
  async function begin(): Promise<void> {
    if (!(await changeAppSetting({ speedSetting: toSetting() }))) tellFailed()
  }
  const title = t('AppComponent.appSetting.titleLimitSpeed')
  return (
    <SettingRow
      title={title}
      description={t('setting.appSetting.tooltipLimitSpeed')}
      control={
        <>
          <LimitFields
            key={`${limit !== null}`}
            saved={limit}
            onChange={(entered) =>
              change(
                toSetting(entered),
                inKilobytes(entered),
                `Limit bandwidth to ${entered.amount} ${entered.unit} is saved sucessfully`,
              )
            }
          />
          <Switch
            aria-label={title}
            checked={limit !== null}
            onChange={() =>
              void (limit ? change(NO_LIMIT, 0, t('setting.downloadSpeedLimit.unlimited')) : begin())
            }
          />
        </>
      }
    />
  )
}

interface LimitFieldsProps {
  /** Null while the limit is off. */
  saved: Limit | null
  /** Returns false if the change was undone. */
  onChange(limit: Limit): Promise<boolean>
}

function LimitFields({ saved, onChange }: LimitFieldsProps) {
  const [entered, setEntered] = useState(saved ?? NOTHING_ENTERED)
  /** No warning about the missing number until the member has typed something. */
  const [isEdited, setIsEdited] = useState(false)
  const isOff = saved === null
  const hasChanged = !isOff && (entered.amount !== saved.amount || entered.unit !== saved.unit)

  async function apply(limit: Limit) {
    if (!isTooSmall(limit) && !(await onChange(limit))) setEntered(saved ?? NOTHING_ENTERED)
  }
  function edit(part: Partial<Limit>): Limit {
    const limit = { ...entered, ...part }
    setEntered(limit)
    setIsEdited(true)
    return limit
  }
  return (
    <div className={styles.limit}>
      <Input
        disabled={isOff}
        inputProps={{
          'aria-label': 'Limit',
          inputMode: 'numeric',
          maxLength: MAXIMUM_DIGITS,
          className: styles.amount,
          value: entered.amount || '',
          onChange: ({ target }) =>
            // Ignores any input that is not all digits.
            /^\d*$/.test(target.value) && edit({ amount: Number(target.value) }),
          onBlur: () => void (hasChanged && apply(entered)),
        }}
      />
      <Select
        name="Unit"
        className={styles.unit}
        selectionClassName={SelectionStyles.bordered}
        options={units}
        value={entered.unit}
        disabled={isOff}
        onChange={(unit) => void apply(edit({ unit }))}
      />
      {isEdited && isTooSmall(entered) && (
        <div className={styles.tooSmall}>
          <Note type="warning">Limit cannot be less than 1000 KB/s</Note>
        </div>
      )}
    </div>
  )
}
