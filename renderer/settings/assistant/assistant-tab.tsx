import { useMemo } from 'react'

import { isServerOf } from '../../../shared/frame/settings.ts'
import type { McpServerSetting } from '../../../shared/frame/settings.ts'
import { useOpened, useTask } from '../../foundation/hooks/hooks.ts'
import { useMember } from '../../foundation/state/state.ts'
import { PlusIcon } from '../../icons/core/core-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import { Button, FormDialog, SettingRow } from '../../widgets/screen/screen.ts'
import { useSaveSettings } from '../save-settings.ts'
import type { TabProps } from '../save-settings.ts'
import styles from './assistant.module.css'
import { connectServer, dropServer, restartServer, useServerStates } from './server-connections.ts'
import { McpServerDialog } from './server-dialog.tsx'
import { ServerRow } from './server-row.tsx'

type OpenDialog = { kind: 'add' } | { kind: 'edit' | 'delete'; server: McpServerSetting }

/** Stores each change of the list first, and tells the assistant only if that worked. */
function useServerList() {
  const { save } = useSaveSettings()
  const change = (edit: (stored: McpServerSetting[]) => McpServerSetting[]): Promise<boolean> =>
    save(({ mcpServers }) => ({ mcpServers: edit(mcpServers) }))
  const replace = (server: McpServerSetting) =>
    change((stored) => stored.map((other) => (other.id === server.id ? server : other)))

  return {
    async add(server: McpServerSetting): Promise<boolean> {
      const isSaved = await change((stored) => [...stored, server])
      if (isSaved) connectServer(server)
      return isSaved
    },
    async edit(before: McpServerSetting, server: McpServerSetting): Promise<boolean> {
      const isSaved = await replace(server)
      if (isSaved && server.isEnabled) {
        dropServer(before)
        connectServer(server)
      }
      return isSaved
    },
    async toggle(before: McpServerSetting): Promise<void> {
      const server = { ...before, isEnabled: !before.isEnabled }
      if (!(await replace(server))) return
      if (server.isEnabled) connectServer(server)
      else dropServer(server)
    },
    async remove(server: McpServerSetting): Promise<boolean> {
      const isSaved = await change((stored) => stored.filter(({ id }) => id !== server.id))
      if (isSaved && server.isEnabled) dropServer(server)
      return isSaved
    },
  }
}

/** The member's MCP servers, whose tools the assistant may use besides its own. */
export function AIAssistantSetting({ settings }: TabProps) {
  const { userId } = useMember().user
  const servers = useMemo(() => settings.mcpServers.filter(isServerOf(userId)), [settings, userId])
  const list = useServerList()
  const stateOf = useServerStates(servers)
  const { opened: dialog, open, close } = useOpened<OpenDialog>()
  const { isBusy: isSaving, run } = useTask()
  const closeAfter = (save: () => Promise<boolean>) => run(async () => (await save()) && close())
  return (
    <>
      <SettingRow
        title={t('mcpServerSetting.title')}
        description={<RichText i18nKey="mcpServerSetting.description" components={{ 1: <br /> }} />}
        control={
          <Button icon={<PlusIcon size={16} />} onClick={() => open({ kind: 'add' })}>
            {t('mcpServerSetting.button.addNew')}
          </Button>
        }
      />
      {servers.length > 0 && (
        <ul className={styles.servers}>
          {servers.map((server) => (
            <ServerRow
              key={server.id}
              server={server}
              state={stateOf(server)}
              isSaving={isSaving}
              onToggle={() => run(() => list.toggle(server))}
              onEdit={() => open({ kind: 'edit', server })}
              onRestart={() => server.isEnabled && restartServer(server)}
              onDelete={() => open({ kind: 'delete', server })}
            />
          ))}
        </ul>
      )}
      {dialog?.kind === 'add' && (
        <McpServerDialog
          isSaving={isSaving}
          onClose={close}
          onSave={(server) =>
            closeAfter(() => list.add({ ...server, userId, id: crypto.randomUUID(), isEnabled: true }))
          }
        />
      )}
      {dialog?.kind === 'edit' && (
        <McpServerDialog
          edited={dialog.server}
          isSaving={isSaving}
          onClose={close}
          onSave={(server) => closeAfter(() => list.edit(dialog.server, { ...dialog.server, ...server }))}
        />
      )}
      {dialog?.kind === 'delete' && (
        <FormDialog
          isQuestion
          isDestructive
          className={styles.dialog}
          title={t('mcpServerDialog.delete.title')}
          action={t('mcpServerDialog.button.delete')}
          isBusy={isSaving}
          onAction={() => closeAfter(() => list.remove(dialog.server))}
          onClose={close}
        >
          <p>
            <RichText
              i18nKey="mcpServerDialog.delete.message"
              values={{ serverName: dialog.server.name }}
              components={{ '1.1': <b /> }}
            />
          </p>
        </FormDialog>
      )}
    </>
  )
}
