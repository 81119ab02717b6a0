import { useMemo } from 'react'
import type { MouseEvent, Ref } from 'react'
import { generatePath, useLocation } from 'react-router'

import type { GameKey } from '../../foundation/backend/backend.ts'
import { isPowerUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { PlusIcon } from '../../icons/core/core-icons.ts'
import { ChannelVisibilityIcon } from '../../page-shell/channel-visibility.tsx'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { useCreateChannelModal } from '../../page-shell/shared-state/channel-choices.ts'
import { useSubscribedChannels } from '../../page-shell/shared-state/subscribed-channels.ts'
import {
  SidebarCollapse,
  SidebarContent,
  SidebarDivider,
  SidebarGroupName,
  SidebarItem,
} from '../../page-shell/sidebar/sidebar-parts.tsx'
import { t } from '../../texts/texts.ts'
import { Button, ButtonSize, ButtonVariant } from '../../widgets/screen/screen.ts'
import { NewChannelDialogs } from '../creation/new-channel-dialogs.tsx'
import { useSidebarController } from './sidebar-controller.ts'
import { groupChannels } from './sidebar-groups.ts'
import type { GroupContent } from './sidebar-groups.ts'
import styles from './sidebar.module.css'
import { useChannelTour } from './use-channel-tour.ts'

function bringIntoView(item: HTMLElement | null): void {
  item?.scrollIntoView({ block: 'nearest' })
}

/** Lists the channels of the open game to which the member has subscribed. */
export const HubSidebar = (game: GameKey) => (
  <>
    <FollowedChannels gameId={game.gameId} />
    <NewChannelDialogs key={game.gameId} {...game} />
  </>
)

function FollowedChannels({ gameId }: { gameId: string }) {
  const { data, isLoading } = useSubscribedChannels()
  const { sidebarExpanded, updatePersistExpanded, isLedHere } = useSidebarController()
  const groups = useMemo(() => groupChannels(data), [data])
  const isOpen = ({ name, sections }: GroupContent) => sidebarExpanded.includes(name) && sections.length > 0
  const spot = useChannelTour({ gameId, groups, expanded: sidebarExpanded, toggle: updatePersistExpanded })
  return (
    <SidebarContent ref={spot.ref} isHighlighted={spot.isHighlighted} className={spot.className}>
      {groups.map((group, at) => (
        <div key={group.name}>
          {at > 0 && <SidebarDivider />}
          <SidebarCollapse
            name={group.title}
            totalSidebarItem={group.count}
            isLoading={isLoading}
            isOpen={isOpen(group)}
            toggleOpen={() => updatePersistExpanded(group.name)}
            rightComponent={group.name === 'distribution' && <CreateChannelButton />}
          >
            <Sections
              gameId={gameId}
              sections={group.sections}
              selectedRef={isLedHere ? bringIntoView : undefined}
            />
          </SidebarCollapse>
        </div>
      ))}
    </SidebarContent>
  )
}

interface SectionsProps extends Pick<GroupContent, 'sections'> {
  gameId: string
  selectedRef: Ref<HTMLAnchorElement> | undefined
}

function Sections({ gameId, sections, selectedRef }: SectionsProps) {
  const { pathname } = useLocation()
  return sections.map(({ heading, playtestState, path, channels }) => (
    <section key={heading ?? path}>
      {heading && (
        <SidebarGroupName
          name={heading}
          indicator={playtestState && <i className={styles.dot} data-state={playtestState} />}
        />
      )}
      {channels.map((channel) => {
        const address = generatePath(path, { gameId, channelId: channel.id })
        const isSelected = pathname === address
        return (
          <SidebarItem
            key={channel.id}
            path={address}
            name={channel.name}
            icon={<ChannelVisibilityIcon channel={channel} size={16} />}
            isSelected={isSelected}
            ref={isSelected ? selectedRef : undefined}
            {...(path === gameChannelPath.distribution && {
              clickData: CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION,
            })}
          />
        )
      })}
    </section>
  ))
}

function CreateChannelButton() {
  const { roles } = useMember().user
  const { game } = useSelectedGame()
  const [, setIsCreateChannelModalOpen] = useCreateChannelModal()
  if (!isPowerUser(roles) || game?.is_default !== false) return null
  return (
    <Button
      buttonVariant={ButtonVariant.icon}
      buttonSize={ButtonSize.small}
      title={t('AppComponent.channel.createDistributionChannel')}
      iconBorder={false}
      icon={<PlusIcon size={16} />}
      clickData={CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_ADD_DISTRIBUTION_CHANNEL}
      onClick={(event: MouseEvent) => {
        event.stopPropagation()
        setIsCreateChannelModalOpen(true)
      }}
    />
  )
}
