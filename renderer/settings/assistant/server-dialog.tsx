import { useState } from 'react'

import type { McpServerSetting } from '../../../shared/frame/settings.ts'
import { TrashCanIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  FormDialog,
  Input,
  InputContainer,
  InputLabel,
  RadioButton,
  RadioGroup,
  TextArea,
} from '../../widgets/screen/screen.ts'
import styles from './assistant.module.css'

type ServerForm = Required<Omit<McpServerSetting, 'id' | 'isEnabled' | 'userId'>>
type Header = ServerForm['headers'][number]

const NO_HEADER: Header = { key: '', value: '' }
const NEW_SERVER: ServerForm = {
  name: '',
  transportType: 'stdio',
  command: '',
  arguments: '',
  cwd: '',
  envVars: '',
  serverUrl: '',
  headers: [NO_HEADER],
}

const transports = [
  { value: 'stdio', label: 'STDIO' },
  { value: 'http', label: t('mcpServerDialog.field.http') },
] as const

/** Starts with one empty header if the server has none. */
const readServer = (server: McpServerSetting): ServerForm => ({
  ...NEW_SERVER,
  ...server,
  headers: server.headers?.length ? server.headers : [NO_HEADER],
})

const isComplete = ({ name, transportType, command, serverUrl }: ServerForm): boolean =>
  name.trim() !== '' && (transportType === 'stdio' ? command : serverUrl).trim() !== ''

interface McpServerDialogProps {
  /** Missing for a new server. */
  edited?: McpServerSetting
  isSaving: boolean
  onSave(server: ServerForm): void
  onClose(): void
}

export function McpServerDialog({ edited, isSaving, onSave, onClose }: McpServerDialogProps) {
  const [server, setServer] = useState(() => (edited ? readServer(edited) : NEW_SERVER))
  const change = (part: Partial<ServerForm>) => setServer({ ...server, ...part })

  /** Also keeps the fields of the other transport, in case the member switches back to it. */
  const save = () => onSave({ ...server, headers: server.headers.filter(({ key }) => key.trim() !== '') })

  const field = (
    name: 'name' | 'command' | 'cwd' | 'arguments' | 'serverUrl',
    texts: { label: string; placeholder: string; required?: boolean },
  ) => (
    <Input
      key={name}
      inputLabel={<InputLabel label={texts.label} required={texts.required ?? false} />}
      inputProps={{
        autoFocus: name === 'name',
        placeholder: texts.placeholder,
        value: server[name],
        onChange: ({ target }) => change({ [name]: target.value }),
      }}
    />
  )
  return (
    <FormDialog
      hasLine
      className={styles.dialog}
      title={
        edited
          ? t('mcpServerDialog.edit.title', { defaultValue: 'Edit MCP Server' })
          : t('mcpServerDialog.add.title', { defaultValue: 'Add MCP Server' })
      }
      action={t('mcpServerDialog.button.save')}
      onAction={isComplete(server) ? save : undefined}
      isBusy={isSaving}
      onClose={onClose}
    >
      {field('name', {
        label: t('mcpServerDialog.field.name'),
        placeholder: 'Server name',
        required: true,
      })}
      <InputContainer inputLabel={<InputLabel label={t('mcpServerDialog.field.transportType')} />}>
        <RadioGroup name={t('mcpServerDialog.field.transportType')}>
          {transports.map(({ value, label }) => (
            <RadioButton
              key={value}
              label={label}
              checked={value === server.transportType}
              onChange={() => change({ transportType: value })}
            />
          ))}
        </RadioGroup>
      </InputContainer>
      {server.transportType === 'stdio' ? (
        <>
          {field('command', {
            label: t('mcpServerDialog.field.command'),
            placeholder: 'Command to execute',
            required: true,
          })}
          {field('cwd', {
            label: t('mcpServerDialog.field.cwd'),
            placeholder: 'Current working directory',
          })}
          {field('arguments', {
            label: t('mcpServerDialog.field.arguments'),
            placeholder: t('mcpServerDialog.field.launchArguments'),
          })}
          <TextArea
            textAreaLabel={t('mcpServerDialog.field.envVars')}
            className={styles.variables}
            placeholder={'KEY=value\nANOTHER_KEY=another_value'}
            value={server.envVars}
            onChange={({ target }) => change({ envVars: target.value })}
          />
        </>
      ) : (
        <>
          {field('serverUrl', {
            label: t('mcpServerDialog.field.serverUrl'),
            placeholder: 'Input Server URL',
            required: true,
          })}
          <HeaderRows headers={server.headers} onChange={(headers) => change({ headers })} />
        </>
      )}
    </FormDialog>
  )
}

interface HeaderRowsProps {
  headers: readonly Header[]
  onChange(headers: Header[]): void
}

function HeaderRows({ headers, onChange }: HeaderRowsProps) {
  const changeRow = (row: number, part: Partial<Header>) =>
    onChange(headers.map((header, index) => (index === row ? { ...header, ...part } : header)))
  const label = t('mcpServerDialog.field.headers')
  return (
    <div role="group" aria-label={label}>
      <InputLabel label={label} />
      <div className={styles.headers}>
        {headers.map((header, row) => (
          // Rows have no id and no state, so their index will do.
          // oxlint-disable-next-line react/no-array-index-key
          <div key={row} className={styles.header}>
            <Input
              inputProps={{
                'aria-label': 'Key',
                placeholder: 'Key',
                value: header.key,
                onChange: ({ target }) => changeRow(row, { key: target.value }),
              }}
            />
            <Input
              inputProps={{
                'aria-label': 'Value',
                placeholder: 'Value',
                value: header.value,
                onChange: ({ target }) => changeRow(row, { value: target.value }),
              }}
            />
            <Button
              buttonVariant="text"
              title="Remove"
              icon={<TrashCanIcon size={16} />}
              onClick={() => onChange(headers.filter((_, index) => index !== row))}
            />
          </div>
        ))}
        <Button
          buttonVariant="secondary"
          buttonSize="small"
          onClick={() => onChange([...headers, NO_HEADER])}
        >
          + Add
        </Button>
      </div>
    </div>
  )
}
