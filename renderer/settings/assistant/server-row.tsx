import clsx from 'clsx'
import { useState } from 'react'

import type { MCPEvent } from '../../../shared/assistant/channels.ts'
import type { McpServerSetting } from '../../../shared/frame/settings.ts'
import { RefreshIcon } from '../../icons/app/app-icons.ts'
import { ChevronIcon, Direction, EditIcon, TrashCanIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button, Property, PropertyList, Switch } from '../../widgets/screen/screen.ts'
import styles from './assistant.module.css'

interface ServerRowProps {
  server: McpServerSetting
  state: Pick<MCPEvent, 'status' | 'message'>
  isSaving: boolean
  onToggle(): void
  onEdit(): void
  onRestart(): void
  onDelete(): void
}

export function ServerRow({ server, state, isSaving, ...actions }: ServerRowProps) {
  const [isOpen, setIsOpen] = useState(false)
  const { status, message } = state
  return (
    <li className={clsx(styles.server, styles[status])}>
      <div className={styles.head}>
        <Button
          buttonVariant="text"
          buttonSize="small"
          title={isOpen ? 'Hide details' : 'Show details'}
          icon={
            <ChevronIcon
              size={14}
              useDefaultColor={false}
              iconDirection={isOpen ? Direction.down : Direction.right}
            />
          }
          onClick={() => setIsOpen(!isOpen)}
        />
        <div className={styles.texts}>
          <b>{server.name}</b>
          <span className={styles.state}>
            <span>{`${server.transportType.toUpperCase()} | ${status}`}</span>
            {status === 'ERROR' && message && <span className={styles.message}>{message}</span>}
          </span>
        </div>
        <div className={styles.actions}>
          <Switch
            aria-label={server.name}
            checked={server.isEnabled}
            aria-disabled={isSaving}
            onChange={actions.onToggle}
          />
          <span className={styles.divider} />
          <Button
            buttonVariant="text"
            buttonSize="small"
            title={t('common.edit')}
            icon={<EditIcon size={16} />}
            onClick={actions.onEdit}
          />
          <Button
            buttonVariant="text"
            buttonSize="small"
            title="Restart"
            icon={<RefreshIcon size={16} />}
            onClick={actions.onRestart}
          />
          <Button
            buttonVariant="text"
            buttonSize="small"
            className={styles.delete}
            title={t('mcpServerDialog.button.delete')}
            icon={<TrashCanIcon size={16} />}
            onClick={actions.onDelete}
          />
        </div>
      </div>
      <div className={clsx(styles.details, isOpen && styles.isOpen)} inert={!isOpen}>
        <div>
          <ServerDetails server={server} />
        </div>
      </div>
    </li>
  )
}

/** Lists only the names of the variables, since their values may be secrets. */
const listVariables = (envVars: string): string =>
  envVars
    .split(/\r?\n/)
    .filter((line) => line.trim() !== '')
    .map((line) => line.split('=')[0])
    .join(', ')

/** The hub refuses such addresses, but a stored one may still hold a password, or a token in place of the name. */
function hidePassword(address = ''): string {
  const url = URL.parse(address)
  if (url?.password) url.password = '...'
  else if (url?.username) url.username = '...'
  else return address
  return url.href
}

function ServerDetails({ server }: { server: McpServerSetting }) {
  const details = [
    [t('mcpServerDialog.field.command'), server.command],
    [t('mcpServerDialog.field.cwd'), server.cwd],
    [t('mcpServerDialog.field.serverUrl'), hidePassword(server.serverUrl)],
    [t('mcpServerDialog.field.headers'), server.headers?.map(({ key }) => key).join('\n')],
    [t('mcpServerDialog.field.arguments'), server.arguments],
    [t('mcpServerDialog.field.envVars'), listVariables(server.envVars ?? '')],
    [t('mcpServerDialog.field.transportProtocol'), server.transportType],
  ] as const
  return (
    <PropertyList look="small">
      {details.map(
        ([name, value]) =>
          value && (
            <Property key={name} name={`${name}:`}>
              {value}
            </Property>
          ),
      )}
    </PropertyList>
  )
}
