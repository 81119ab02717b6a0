/** Parts of the forms for automatic updates. */
import { useId } from 'react'
import type { ReactNode } from 'react'

import { t } from '../../texts/texts.ts'
import {
  Checkbox,
  EmptyState,
  InfoTooltipIcon,
  Input,
  InputLabel,
  Radio,
  Select,
  TextArea,
} from '../../widgets/screen/screen.ts'
import type { DailyTime } from './track-wishes.ts'
import styles from './wish-parts.module.css'

interface WishGroupProps {
  label: ReactNode
  checked: boolean
  disabled?: boolean
  onChange(isChecked: boolean): void
  /** Options that belong to the checkbox. */
  children?: ReactNode
}

export const WishGroup = ({ children, ...checkbox }: WishGroupProps) => (
  <section className={styles.group}>
    <Checkbox {...checkbox} />
    {children && <div className={styles.below}>{children}</div>}
  </section>
)

interface WishOptionProps {
  label: ReactNode
  checked: boolean
  active: boolean
  onClick(): void
  /** Shown below the option. */
  bottom?: ReactNode
}

const WishOption = ({ label, checked, active, onClick, bottom }: WishOptionProps) => (
  <div className={styles.group}>
    <Radio checked={checked} disabled={!active} onClick={onClick} label={label} />
    {bottom && <div className={styles.below}>{bottom}</div>}
  </div>
)
export { WishOption as AutoUpdateOption, WishOption as LaunchArgumentOption }

export const optionsPeriodFor12HourClock = [
  { label: 'AM', value: 'AM' },
  { label: 'PM', value: 'PM' },
] as const

interface AutoUpdateSetTimeProps {
  active: boolean
  time: Omit<DailyTime, 'delayTime'>
  onChange(change: Partial<Omit<DailyTime, 'delayTime'>>): void
}

export function AutoUpdateSetTime({ active, time, onChange }: AutoUpdateSetTimeProps) {
  const number = (part: 'timeHour' | 'timeMinute', label: string) => (
    <Input
      inputLabel={<InputLabel label={label} required />}
      type="number"
      disabled={!active}
      inputProps={{
        min: 0,
        value: time[part],
        onChange: (event) => onChange({ [part]: event.target.value }),
      }}
    />
  )
  return (
    <div className={styles.time}>
      {number('timeHour', 'Hour')}
      <span>:</span>
      {number('timeMinute', 'Minute')}
      <Select
        name="AM or PM"
        options={optionsPeriodFor12HourClock}
        value={time.timePeriod}
        disabled={!active}
        onChange={(timePeriod) => onChange({ timePeriod })}
      />
    </div>
  )
}

export function AutoUpdateDailyAtLabel() {
  const notes = [
    t('Overview.ConfigsAuto.AutoUpdateSetTime.titleText'),
    t('Overview.ConfigsAuto.AutoUpdateSetTime.titleText2'),
  ]
  return (
    <span className={styles.withNote}>
      {t('AppComponent.configAutoWindow.downloadBuildDailyAt')}{' '}
      <InfoTooltipIcon
        tooltipId={useId()}
        size={16}
        content={
          <ul>
            {notes.map((note) => (
              <li key={note}>{note}</li>
            ))}
          </ul>
        }
      />
    </span>
  )
}

interface LaunchArgumentInputProps {
  active: boolean
  value: string | null
  onChangeText(text: string): void
}

export const LaunchArgumentInput = ({ active, value, onChangeText }: LaunchArgumentInputProps) => (
  <TextArea
    aria-label="Launch arguments"
    rows={3}
    disabled={!active}
    value={value ?? ''}
    placeholder={active ? 'Type Arguments here...' : ''}
    onChange={(event) => onChangeText(event.target.value)}
  />
)

/** The frame around the list of devkits that can get new builds. */
export const DevkitSelection = ({ active, body }: { active: boolean; body: ReactNode }) => (
  <section className={styles.group} aria-disabled={!active}>
    <InputLabel label="Select Devkit" />
    {body}
  </section>
)

export const NoDevkitRegistered = ({ isIos = false }: { isIos?: boolean }) => (
  <EmptyState title={isIos ? t('GameInstallation.iOS.NoDeviceAlert') : 'No Devkit'} />
)

export const NoGDK = () => <EmptyState title="No GameDK Available" />
