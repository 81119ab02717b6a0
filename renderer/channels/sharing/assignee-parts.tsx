/*
 * Draws assignees as rows of a list and as options of a search field, with the same icon and the
 * same default second line in both. The search field keeps no results of its own: it shows what
 * the search object passed to it holds, reports typing and clearing back to it, and gives the
 * caller the whole assignee that was chosen.
 */
import type { ReactNode } from 'react'

import { UserGroupIcon, UserIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  CommonError,
  InitialAvatar,
  ListItem,
  RemoveButton,
  SelectInputWithSearch,
  TwoLines,
} from '../../widgets/screen/screen.ts'
import styles from './sharing.module.css'
import type { Assignee, SearchForAssignees } from './assignees.ts'

/**
 * The type decides how the label is read: a group with label 12 gives the users text with a count
 * of 12, while a user or an external person shows the label, an address, as it is.
 */
const describeAssignee = ({ type, label }: Assignee): string =>
  type === 'group' ? t('AppComponent.accessListDialog.users', { count: Number(label) }) : String(label)

/**
 * External people share the icon of members; only groups have a different one.
 */
const AssigneeIcon = ({ type }: Pick<Assignee, 'type'>) => (
  <InitialAvatar size="sm" avatar={type === 'group' ? <UserGroupIcon size={16} /> : <UserIcon size={16} />} />
)

interface Described {
  /** Returns the text of the second line. */
  describe?: (assignee: Assignee) => string
}

interface AssigneeRowProps extends Described {
  assignee: Assignee
  /**
   * Takes precedence over onRemove: an owner's row shows the owner label and no remove button,
   * even if a handler is given.
   */
  isOwner?: boolean
  /** Without it there is no remove button. */
  onRemove?: () => void
}

export function AssigneeRow({ assignee, describe = describeAssignee, isOwner, onRemove }: AssigneeRowProps) {
  return (
    <ListItem
      avatar={<AssigneeIcon type={assignee.type} />}
      title={assignee.name}
      subtitle={describe(assignee)}
      rightComponent={
        isOwner ? (
          <span className={styles.owner}>{t('assignAccessDialog.owner')}</span>
        ) : (
          onRemove && <RemoveButton name={assignee.name} onClick={onRemove} />
        )
      }
    />
  )
}

interface AssigneeSearchProps extends Described {
  people: SearchForAssignees
  placeholder: string
  autoFocus?: boolean
  /** Replaces the error of the search. */
  errorMessage?: ReactNode
  onChoose(assignee: Assignee): void
}

/** Searches people and groups. The field is cleared after each choice. */
export function AssigneeSearch({
  people,
  describe = describeAssignee,
  onChoose,
  ...field
}: AssigneeSearchProps) {
  // The props not named above are spread last onto the input. That is how a caller's errorMessage
  // replaces the one built from the search error.
  const { found, isSearching, error, search, reset, hasNext, onLoadMore } = people
  return (
    <SelectInputWithSearch
      dynamicOptions
      isLoading={isSearching}
      hasMoreData={hasNext}
      onLoadMore={onLoadMore}
      options={found.map((assignee) => ({
        value: assignee.id,
        label: assignee.name,
        renderOption: (
          <span className={styles.assignee}>
            <AssigneeIcon type={assignee.type} />
            <TwoLines second={describe(assignee)}>{assignee.name}</TwoLines>
          </span>
        ),
      }))}
      errorMessage={error && <CommonError onlyMessage error={error.error} label="People" />}
      onChange={search}
      onClearInput={reset}
      onSelect={({ value }) => {
        // The input reports only the chosen id, so the full assignee is looked up among the
        // current results. An id that is no longer there chooses nobody, but the search is cleared
        // all the same.
        const chosen = found.find(({ id }) => id === value)
        if (chosen) onChoose(chosen)
        reset()
      }}
      {...field}
    />
  )
}
