import { useState } from 'react'
import type { KeyboardEvent } from 'react'

import { fetchGlobalUserSearch } from '../../../shared/api/users/operations.ts'
import { retried } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { PaperAeroplaneIcon, WarningIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button, ButtonVariant, Note, SelectInput } from '../../widgets/screen/screen.ts'
import { judgeEntry, makeEntry } from './share-entries.ts'
import type { ShareEntry } from './share-entries.ts'
import styles from './sharing.module.css'

interface ChannelShareInputProps {
  namespace: string
  entries: readonly ShareEntry[]
  onChange(change: (entries: readonly ShareEntry[]) => readonly ShareEntry[]): void
}

const COMMITTING_KEYS = new Set(['Enter', 'Tab', ' '])

/** Takes several e-mail addresses and looks up the account of each. */
export function ChannelShareInput({ namespace, entries, onChange }: ChannelShareInputProps) {
  const [typed, setTyped] = useState('')
  const apiAsyncParam = useAPIAsyncParamContext()

  async function add() {
    const entry = makeEntry(typed, entries)
    setTyped('')
    onChange((others) => [...others, entry])
    if (entry.error) return
    const search = { apiAsyncParam, additionalParams: { emailAddress: entry.address } }
    const judged = judgeEntry(entry, await retried(fetchGlobalUserSearch)(search), namespace)
    onChange((others) => others.map((other) => (other.key === entry.key ? judged : other)))
  }

  function commit(event: KeyboardEvent) {
    if (!COMMITTING_KEYS.has(event.key) || typed.trim() === '') return
    event.preventDefault()
    // Otherwise Enter would submit the dialog.
    event.stopPropagation()
    void add()
  }

  return (
    <div>
      <SelectInput
        autoFocus
        isMultiSelect
        creatableSelect
        isCreatableOptionsDisabled
        menuIsOpen={false}
        placeholder={t('channelShareInput.placeholder')}
        value={entries.map((entry) => ({ value: entry.key, label: entry.address, entry }))}
        onChange={(chosen) => {
          const left = new Set(Array.isArray(chosen) ? chosen.map(({ value }) => value) : [])
          onChange((others) => others.filter(({ key }) => left.has(key)))
        }}
        inputValue={typed}
        // Keeps the typed text when the field loses the focus.
        onInputChange={(text, { action }) => action !== 'input-blur' && setTyped(text)}
        onKeyDown={commit}
        // A press on "Add" includes the address that is still in the field. Without `relatedTarget` the member has
        // switched to another window, perhaps to copy the rest of the address.
        onBlur={({ relatedTarget }) => relatedTarget && typed.trim() !== '' && void add()}
        formatOptionLabel={({ entry }) => <Address entry={entry} />}
      />
      {entries.some(({ error }) => error) && (
        <Note type="error">
          {t('channelShareInput.errors')}{' '}
          <Button
            buttonVariant={ButtonVariant.link}
            onClick={() => onChange((others) => others.filter(({ error }) => !error))}
          >
            {t('channelShareInput.removeErrors')}
          </Button>
        </Note>
      )}
    </div>
  )
}

const Address = ({ entry: { address, error, isExternalUser } }: { entry: ShareEntry }) => (
  <span className={error ? styles.wrongAddress : styles.address}>
    {error && <WarningIcon size={16} isUseDefaultColor={false} />}
    {!error && isExternalUser && <PaperAeroplaneIcon size={16} />}
    {address}
  </span>
)
