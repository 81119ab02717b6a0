/*
 * Lays out channel groups: the shell and the list are plain containers for their children, and
 * each item shows a title, an optional description, a badge and, for administrators, a delete
 * button. Nothing here fetches or deletes; the item hands clicks on to the owner's deleteAction.
 */
import type { ReactNode } from 'react'

import { TruncatedText } from '../../corelib/texts/truncated-text.tsx'
import { DeleteButton } from './actions.tsx'
import styles from './channel-group.module.css'

export const ChannelGroupShell = ({ children }: { children?: ReactNode }) => (
  <div className={styles.shell}>{children}</div>
)

export const ChannelGroupList = ({ children }: { children?: ReactNode }) => (
  <div className={styles.list}>{children}</div>
)

interface ChannelGroupItemProps {
  title: string
  description?: string
  /** The number of members in the group. */
  memberBadge?: ReactNode
  /**
   * Reaches the button only when isAdmin is set; passing it alone shows no button.
   */
  deleteAction?(): void
  /** Only administrators can delete groups. */
  isAdmin?: boolean
}

/**
 * The title is cut to one line and the description to two, each with a tooltip. An empty
 * description renders no text element.
 */
export const ChannelGroupItem = (props: ChannelGroupItemProps) => (
  <div className={styles.item}>
    <div className={styles.itemTexts}>
      <div className={styles.itemTitle}>
        <TruncatedText text={props.title} maxLines={1} withTooltip />
      </div>
      {props.description && <TruncatedText text={props.description} maxLines={2} withTooltip />}
    </div>
    {props.memberBadge}
    {props.isAdmin && <DeleteButton onClick={props.deleteAction} />}
  </div>
)

export const BuildChannelName = ({ name }: { name: string }) => (
  <span className={styles.channelName}>{name}</span>
)
