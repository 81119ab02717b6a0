import { useState } from 'react'
import type { ReactNode } from 'react'

import { usePlatformHelper } from '../../foundation/platforms/platforms.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'
import { RichText, t } from '../../texts/texts.ts'
import {
  Badge,
  ChoiceMenu,
  Dropdown,
  DropdownCheckboxItem,
  DropdownContent,
} from '../../widgets/screen/screen.ts'
import { CrashType, useCrashQuery } from '../crash-query.ts'
import styles from './lists.module.css'

interface ListFilterProps {
  /** The URL parameter. Its selected values are separated by commas. */
  name: 'platforms' | 'crashType'
  toggle(chosen: readonly string[]): ReactNode
  options: readonly { value: string; label: string; dataQaId?: string }[]
  clickData: string
  disabled?: boolean
  isLoading?: boolean
}

/**
 * A menu with checkboxes that stays open while the member selects. If a link contains a value that is not an option,
 * the value is listed too, so that it can be deselected.
 */
function ListFilter({ name, toggle, options, disabled = false, ...menu }: ListFilterProps) {
  const { readList, change } = useCrashQuery()
  const [isOpen, setIsOpen] = useState(false)
  const chosen = readList(name)
  const offered = new Set(options.map(({ value }) => value))
  const others = chosen.filter((value) => !offered.has(value)).map((value) => ({ value, label: value }))

  function choose(value: string) {
    const now = new Set(readList(name))
    if (!now.delete(value)) now.add(value)
    change({ [name]: [...now].join(',') })
  }
  return (
    <Dropdown
      withBorder
      {...menu}
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      dropdownToggle={toggle(chosen)}
      dropdownContent={
        <DropdownContent className={styles.options}>
          {[...options, ...others].map(({ value, label, ...item }) => (
            <DropdownCheckboxItem
              key={value}
              {...item}
              label={label}
              checked={chosen.includes(value)}
              disabled={disabled}
              onChange={() => choose(value)}
            />
          ))}
        </DropdownContent>
      }
    />
  )
}

const labels: Partial<Record<CrashType, () => string>> = {
  AbnormalShutdown: () => t('crashType.abnormalShutdown'),
  GPUCrash: () => t('crashType.GPUCrash'),
}

export const CrashTypeFilterDropdown = () => (
  <ListFilter
    name="crashType"
    clickData={CLICK_DATA_EVENTS.GAME_CRASHES_ISSUES_GROUP_FILTER_CRASH_TYPE}
    options={Object.values(CrashType).map((value) => ({ value, label: labels[value]?.() ?? value }))}
    toggle={({ length }) => (
      <span className={styles.count}>
        {t('crashTypeFilter.selected.title')}
        <Badge size="xs" type={length > 0 ? 'info' : 'default'}>
          {length}
        </Badge>
      </span>
    )}
  />
)

const environments = [
  { value: '', label: 'All Environments' },
  { value: 'false', label: 'Dev Crashes' },
  { value: 'true', label: 'Live Crashes' },
]

/** Filters by live builds, which players outside the studio have, and builds in development. */
export function CrashVisibilityFilterDropdown() {
  const { read, change } = useCrashQuery()
  const asked = read('isLive')
  const value = asked && (asked === 'true' ? asked : 'false')
  const { label } = environments.find((environment) => environment.value === value)!
  return (
    <ChoiceMenu
      name={value ? <span className={styles.narrows}>{label}</span> : label}
      value={value}
      options={environments}
      clickData={CLICK_DATA_EVENTS.GAME_CRASHES_ISSUES_GROUP_FILTER_ENVIRONMENTS}
      onChoose={(isLive) => change({ isLive })}
    />
  )
}

const EDITOR = 'editor'

/** There are platforms for many editors. They are combined into one option. */
function usePlatformOptions() {
  const { data, isFetching } = usePlatforms()
  const { getPlatformName } = usePlatformHelper()
  const names = new Set(data.map(({ name }) => name).filter((name) => !name.toLowerCase().includes(EDITOR)))
  const options = (data.length > 0 ? [...names, EDITOR] : []).map((value) => ({
    value,
    label: getPlatformName(value),
    dataQaId: `platformFilter:${value.replaceAll(' ', '-')}`,
  }))
  return { options, isLoading: isFetching && data.length === 0 }
}

export function PlatformFilterDropdown({ disabled = false }: { disabled?: boolean }) {
  const { options, isLoading } = usePlatformOptions()
  return (
    <ListFilter
      name="platforms"
      clickData={CLICK_DATA_EVENTS.GAME_CRASHES_ISSUES_GROUP_FILTER_PLATFORMS}
      options={options}
      isLoading={isLoading}
      disabled={disabled}
      toggle={(chosen) => {
        const [first] = chosen
        if (!first) return t('platform.allPlatforms')
        return (
          <span className={styles.narrows}>
            {chosen.length === 1 ? (
              first
            ) : (
              <RichText i18nKey="platform.multiSelect" values={{ selectedLength: chosen.length }} />
            )}
          </span>
        )
      }}
    />
  )
}
