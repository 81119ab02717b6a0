import { UserGroupIcon, UserIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { InitialAvatar, TwoLines } from '../../widgets/screen/screen.ts'
import styles from './sharing.module.css'
import type { Assignee } from './assignees.ts'

export const AssigneeIcon = ({ type }: Pick<Assignee, 'type'>) => (
  <InitialAvatar size="sm" avatar={type === 'group' ? <UserGroupIcon size={16} /> : <UserIcon size={16} />} />
)

export const OwnerMark = () => <span className={styles.owner}>{t('assignAccessDialog.owner')}</span>

export const describeAssignee = ({ type, label }: Assignee): string =>
  type === 'group' ? t('AppComponent.accessListDialog.users', { count: Number(label) }) : String(label)

interface AssigneeOptionProps {
  assignee: Assignee
  description?: string
}

export const AssigneeOption = ({ assignee, description }: AssigneeOptionProps) => (
  <span className={styles.assignee}>
    <AssigneeIcon type={assignee.type} />
    <TwoLines second={description ?? describeAssignee(assignee)}>{assignee.name}</TwoLines>
  </span>
)
