/*
 * Draws the top of a channel's page: the name, the row of buttons, and an alert for members who
 * have not subscribed. `ChannelHeader` passes all its props on to four small components, and each
 * works out from the channel, the roles and the subscription what it shows, returning null if that
 * is nothing. The header keeps no state and makes no requests; a click goes to a callback of the
 * page, which sends the result back as new props. The names for counting clicks come from
 * `clickDataOf`, so they depend on the channel's type and on whether it is archived.
 */
import type { ReactNode } from 'react'

import type { Channel, ChannelDetail } from '../../../shared/api/channels/records.ts'
import { isAdminUser, isPowerUser } from '../../foundation/roles/roles.ts'
import { RefreshIcon } from '../../icons/app/app-icons.ts'
import { ArrownDownSolidIcon, PlayersIcon, SettingIcon, ShareIcon } from '../../icons/core/core-icons.ts'
import { ChannelVisibilityIcon } from '../../page-shell/channel-visibility.tsx'
import { t } from '../../texts/texts.ts'
import {
  AlertV2,
  Button,
  ButtonVariant,
  DropdownItem,
  DropdownMenu,
  PageTitle,
} from '../../widgets/screen/screen.ts'
import { clickDataOf } from './click-data.ts'
import styles from './header.module.css'

/**
 * The callbacks for membership and for archived channels are required, while those for tools and
 * playtests are optional, so a page can leave out what it does not offer.
 */
interface ChannelHeaderProps {
  channel: Channel | ChannelDetail
  roles: readonly string[]
  /** Null if it could not be read. */
  totalMembers: number | null
  isChannelSubscribed: boolean
  /** True while the member's subscriptions are reloading. */
  isFetchingAllSubscribedChannel?: boolean
  /** True while the member is subscribing or leaving. */
  isJoiningChannel: boolean
  /**
   * Puts only the "Unarchive" button into its loading state; "Delete" beside it has none.
   */
  isUnarchivingChannel?: boolean
  isFetchingTotalChannelSubscriber: boolean
  onClickJoin(): void
  onLeaveChannel(): void
  onClickUnarchive(): void
  onClickDelete(): void
  // Buttons without a callback are hidden or disabled.
  onClickCreatePlaytest?(): void
  onClickCreateScheduledPlaytest?(): void
  /**
   * Without this callback the settings button is left out altogether, whatever the roles.
   */
  onClickSetting?(): void
  onClickShare?(): void
  /**
   * Without this callback the button stays visible but disabled, because it also shows the number
   * of members.
   */
  onClickTotalMembers?(): void
  onRefreshPage?(): void
  /** Shown below the title. */
  children?: ReactNode
}

/** The title of a channel's page, with the buttons that the member's roles allow. */
export function ChannelHeader(props: ChannelHeaderProps) {
  // The alert waits while subscriptions reload, because until then a missing subscription may just
  // not be known yet. A page that leaves out the flag gets the alert as soon as
  // `isChannelSubscribed` is false.
  const { channel, isChannelSubscribed, isFetchingAllSubscribedChannel = false } = props
  return (
    <PageTitle
      className={styles.header}
      title={
        <>
          <ChannelVisibilityIcon channel={channel} size={20} />
          <span className={styles.name}>{channel.name}</span>
        </>
      }
      right={
        <>
          <Membership {...props} />
          <PlaytestMenu {...props} />
          <ArchivedActions {...props} />
          <Tools {...props} />
        </>
      }
      bottom={
        <>
          {!isChannelSubscribed && !isFetchingAllSubscribedChannel && (
            <AlertV2 className={styles.alert} message={t('channelHeader.notSubscribed.alert.info')} />
          )}
          {props.children}
        </>
      }
    />
  )
}

/** Administrators and developers have no "Leave" button here: they leave in the channel's settings. */
function Membership({ channel, roles, isChannelSubscribed, isJoiningChannel, ...props }: ChannelHeaderProps) {
  // Checked before the roles and the default channel, so whoever is not subscribed gets the
  // "Subscribe" button, even in an archived channel.
  if (!isChannelSubscribed) {
    return (
      <Button isLoading={isJoiningChannel} onClick={props.onClickJoin}>
        {t('AppComponent.discovery.subscribe')}
      </Button>
    )
  }
  // The default channel offers no way to leave here, whatever the member's role.
  if (isPowerUser(roles) || channel.is_default) return null
  return (
    <Button
      buttonVariant={ButtonVariant.secondary}
      isLoading={isJoiningChannel}
      onClick={props.onLeaveChannel}
    >
      {t('AppComponent.discovery.leaveChannel')}
    </Button>
  )
}

function PlaytestMenu({ channel, roles, isChannelSubscribed, ...props }: ChannelHeaderProps) {
  const { onClickCreatePlaytest, onClickCreateScheduledPlaytest } = props
  // An archived channel never offers new playtests; it has to be unarchived first. The default
  // channel offers none either.
  const isOffered = isChannelSubscribed && isPowerUser(roles) && !channel.archived && !channel.is_default
  // The callback for quick playtests decides about the whole menu: a page that leaves it out shows
  // no menu, even if it passes the one for scheduled playtests.
  if (!isOffered || !onClickCreatePlaytest) return null
  const clickData = clickDataOf(channel)
  return (
    <DropdownMenu
      customToggle={({ open, toggle }) => (
        <Button clickData={clickData.createPlaytest} isOpen={open} onClick={() => toggle()}>
          {t('AppComponent.distribution.createPlaytest')}
          <ArrownDownSolidIcon size={14} className={open ? styles.turned : undefined} />
        </Button>
      )}
      items={
        <>
          <DropdownItem clickData={clickData.quickPlaytest} onClick={onClickCreatePlaytest}>
            {t('AppComponent.playtest.quickPlaytest')}
          </DropdownItem>
          <DropdownItem clickData={clickData.scheduledPlaytest} onClick={onClickCreateScheduledPlaytest}>
            {t('AppComponent.playtest.scheduledPlaytest')}
          </DropdownItem>
        </>
      }
    />
  )
}

/**
 * Unlike the playtest menu, these buttons do not need a subscription. It only changes the look of
 * "Unarchive": primary for a subscriber, secondary otherwise.
 */
function ArchivedActions({ channel, roles, isChannelSubscribed, ...props }: ChannelHeaderProps) {
  const { isUnarchivingChannel, onClickUnarchive, onClickDelete } = props
  // The narrower administrator check applies here, whereas the settings and share buttons ask for
  // a power user.
  if (!channel.archived || !isAdminUser(roles) || channel.is_default) return null
  const clickData = clickDataOf(channel)
  return (
    <>
      <Button
        // "Subscribe" beside it is the primary button.
        buttonVariant={isChannelSubscribed ? ButtonVariant.primary : ButtonVariant.secondary}
        isLoading={isUnarchivingChannel}
        clickData={clickData.unarchive}
        onClick={onClickUnarchive}
      >
        {t('AppComponent.distribution.archive.unarchive')}
      </Button>
      <Button buttonVariant={ButtonVariant.destructive} clickData={clickData.delete} onClick={onClickDelete}>
        {t('AppComponent.distribution.archive.delete')}
      </Button>
    </>
  )
}

/**
 * The total may be null: the text then gets "-" as `total` and 0 as `count`. A real total of 0
 * stays 0 in both, since `??` replaces only null and undefined.
 */
function Tools({ channel, roles, isChannelSubscribed, totalMembers, ...props }: ChannelHeaderProps) {
  const { onClickSetting, onClickShare, onClickTotalMembers, onRefreshPage } = props
  const clickData = clickDataOf(channel)
  // Decides whether the settings and share buttons exist at all. The members button does not
  // depend on it, so members without such a role see the number too.
  const isManaged = isPowerUser(roles) && !channel.is_default
  // Decides whether sharing and the list of members can be clicked. Settings ask only for a
  // subscription, so in an archived channel a subscribed power user can still open them while
  // "Share" is disabled.
  const isOpenToPeople = isChannelSubscribed && !channel.archived
  return (
    <>
      {isManaged && onClickSetting && (
        <Button
          buttonVariant={ButtonVariant.secondary}
          title={t('AppComponent.distribution.settingButton.tip')}
          icon={<SettingIcon size={16} />}
          disabled={!isChannelSubscribed}
          clickData={clickData.settings}
          onClick={onClickSetting}
        />
      )}
      {isManaged && onClickShare && (
        <Button
          buttonVariant={ButtonVariant.secondary}
          title={t('AppComponent.distribution.shareButton.tip')}
          icon={<ShareIcon size={16} />}
          disabled={!isOpenToPeople}
          clickData={clickData.share}
          onClick={onClickShare}
        />
      )}
      <Button
        buttonVariant={ButtonVariant.secondary}
        className={styles.members}
        title={t('AppComponent.distribution.subscriber.tip')}
        icon={<PlayersIcon size={16} />}
        disabled={!isOpenToPeople || !onClickTotalMembers}
        isLoading={props.isFetchingTotalChannelSubscriber}
        clickData={clickData.members}
        onClick={onClickTotalMembers}
      >
        {t('distributionPage.totalSubscriber', { total: totalMembers ?? '-', count: totalMembers ?? 0 })}
      </Button>
      {onRefreshPage && (
        <Button
          buttonVariant={ButtonVariant.icon}
          iconBorder={false}
          title={t('channelHeader.refreshPage')}
          icon={<RefreshIcon size={16} />}
          clickData={clickData.refresh}
          onClick={onRefreshPage}
        />
      )}
    </>
  )
}
