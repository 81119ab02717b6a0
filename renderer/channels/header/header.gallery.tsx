/*
 * Shows the channel header and the membership dialogs in the gallery with sample data. One full
 * set of props describes an administrator in an ordinary channel, and each example lists only what
 * differs from it. The dialogs are drawn inside stages, so several can stand on one page at once.
 * The callbacks do nothing, so clicks leave the examples as they are.
 */
import type { ComponentProps, ReactNode } from 'react'

import { NimbrelRoles } from '../../foundation/roles/roles.ts'
import { Section } from '../../gallery/sheet.tsx'
import { aChannel } from '../../installation/samples/make-known.ts'
import { DialogRootElement } from '../../widgets/screen/screen.ts'
import { Stage } from '../../widgets/stage.tsx'
import { ChannelHeader } from './channel-header.tsx'
import {
  ChannelInvitationDialog,
  ChannelInvitationNotGrantedAccessDialog,
  ChannelRevokedAccessDialog,
  ChannelUnsubscribeDialog,
  SubscribeChannelDialog,
} from './membership-dialogs.tsx'

const nothing = () => {}

const nightly = aChannel()

/**
 * Passes the optional callbacks too, since the header would hide or disable the buttons without
 * them.
 */
const admin: ComponentProps<typeof ChannelHeader> = {
  channel: nightly,
  roles: [NimbrelRoles.ADMIN.id],
  totalMembers: 128,
  isChannelSubscribed: true,
  isJoiningChannel: false,
  isFetchingTotalChannelSubscriber: false,
  onClickJoin: nothing,
  onLeaveChannel: nothing,
  onClickUnarchive: nothing,
  onClickDelete: nothing,
  onClickCreatePlaytest: nothing,
  onClickCreateScheduledPlaytest: nothing,
  onClickSetting: nothing,
  onClickShare: nothing,
  onClickTotalMembers: nothing,
  onRefreshPage: nothing,
}

/**
 * The titles also serve as React keys. Each example is spread over `admin`, so an empty one shows
 * the administrator unchanged. The spread is shallow and replaces `channel` as a whole, which is
 * why each changed channel starts from `nightly`.
 */
const headers: Record<string, Partial<typeof admin>> = {
  'An administrator': {},
  'A user': { roles: [NimbrelRoles.USER.id], channel: { ...nightly, public: false } },
  'Not subscribed': { isChannelSubscribed: false, channel: { ...nightly, external_share: true } },
  'The default channel': { channel: { ...nightly, is_default: true } },
  Archived: {
    channel: { ...nightly, archived: true, name: 'Every build that anybody has ever made of the old engine' },
  },
  'Archived, and not subscribed': { isChannelSubscribed: false, channel: { ...nightly, archived: true } },
}

/**
 * Passes the stage's own element down as the root for dialogs, so each dialog gets a separate
 * root.
 */
const Shown = ({ children }: { children: ReactNode }) => (
  <Stage height={260}>
    {(element) => <DialogRootElement.Provide value={element}>{children}</DialogRootElement.Provide>}
  </Stage>
)

/**
 * Leaves out `isBusy`, so the questions appear as they do before an answer is sent.
 */
const question = { channelName: 'Nightly', onSubmit: nothing, onClose: nothing }

/**
 * The dialogs under "Questions" take a channel name and an action, while those under "News" can
 * only be closed.
 */
export default function ChannelHeaders() {
  return (
    <>
      {Object.entries(headers).map(([title, props]) => (
        <Section key={title} title={title}>
          <ChannelHeader {...admin} {...props} />
        </Section>
      ))}
      <Section title="Questions">
        <Shown>
          <ChannelInvitationDialog {...question} />
        </Shown>
        <Shown>
          <SubscribeChannelDialog {...question} />
        </Shown>
        <Shown>
          <ChannelUnsubscribeDialog {...question} />
        </Shown>
      </Section>
      <Section title="News">
        <Shown>
          <ChannelInvitationNotGrantedAccessDialog onClose={nothing} />
        </Shown>
        <Shown>
          <ChannelRevokedAccessDialog onClose={nothing} />
        </Shown>
      </Section>
    </>
  )
}
