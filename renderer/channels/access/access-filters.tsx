import { useState } from 'react'

import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { t } from '../../texts/texts.ts'
import {
  ChoiceMenu,
  Dropdown,
  DropdownCheckboxItem,
  DropdownChoice,
  DropdownContent,
} from '../../widgets/screen/screen.ts'
import type { AccessFilter } from './access-filter.ts'

const channelTypes = [
  { value: 'all', label: t('AppComponent.accessPage.filter.channel.all') },
  {
    value: 'distribution',
    label: t('AppComponent.accessPage.filter.channel.distribution'),
  },
  {
    value: 'playtest',
    label: t('AppComponent.accessPage.filter.channel.playtest'),
  },
]

export function AccessChannelTypeFilter({ type, archive, choose }: AccessFilter) {
  const [isOpen, setIsOpen] = useState(false)
  const chosen = channelTypes.find(({ value }) => value === type)
  const title = t('AppComponent.accessPage.filter.channel')
  return (
    <Dropdown
      withBorder
      clickData={CLICK_DATA_EVENTS.ACCESS_CHANNEL_FILTER}
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      dropdownToggle={
        chosen ? `${title} ${chosen.label}` : t('AppComponent.accessPage.filter.channel.selectALL')
      }
      dropdownContent={
        <DropdownContent>
          {channelTypes.map(({ value, label }) => (
            <DropdownChoice
              key={value}
              isSelected={value === (type || 'all')}
              onClick={() => {
                setIsOpen(false)
                choose('type', value)
              }}
            >
              {label}
            </DropdownChoice>
          ))}
          <div role="separator" />
          <DropdownCheckboxItem
            label={t('AppComponent.accessPage.filter.channel.showArchived')}
            checked={archive !== ''}
            onChange={(isShown) => {
              setIsOpen(false)
              choose('archive', isShown ? 'true' : '')
            }}
          />
        </DropdownContent>
      }
    />
  )
}

const orders = [
  {
    value: 'created_at:desc',
    label: t('AppComponent.access.filter.sort.newest'),
  },
  { value: 'name:asc', label: t('AppComponent.access.filter.sort.name') },
]

export function AccessSortFilter({ sort, choose }: AccessFilter) {
  const order = sort || 'created_at:desc'
  const label = orders.find(({ value }) => value === order)?.label ?? ''
  return (
    <ChoiceMenu
      name={`${t('AppComponent.discovery.filter.sort')}: ${label}`}
      clickData={CLICK_DATA_EVENTS.ACCESS_SORT_BY}
      options={orders}
      value={order}
      onChoose={(value) => choose('sort', value)}
    />
  )
}
