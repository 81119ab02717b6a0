/*
 * Asks for one version per issue and hands all choices over at once. Each row's dropdown reports
 * to a map kept here by issue id, and the button to go on is enabled when every issue has an
 * entry. Nothing is saved by the dialog itself: the caller receives the map.
 */
import { useState } from 'react'

import { t } from '../../texts/texts.ts'
import {
  Button,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  ScrollTable,
  TableCell,
  TableHeader,
  Text,
} from '../../widgets/screen/screen.ts'
import { GameVersionSearchableDropdown } from './version-dropdown.tsx'
import type { ResolvedVersionOption } from './version-dropdown.tsx'

type Choices = ReadonlyMap<string, ResolvedVersionOption>

interface JiraResolveModalProps {
  namespace: string
  /** By issue id, in the order of the rows. */
  issueList: ReadonlyMap<string, { title: string; gameVersionId?: string }>
  /**
   * Changes only the texts of the title and the first column.
   */
  isCrashType: boolean
  onSelectedVersionList(choices: Choices): void
  onClose(): void
}

/** Asks for the version in which each issue is fixed. */
export function JiraResolveModal(props: JiraResolveModalProps) {
  const { namespace, issueList, isCrashType, onSelectedVersionList, onClose } = props
  const [choices, setChoices] = useState<Choices>(new Map())
  // Derived on each render, so clearing one version disables the button again. With an empty issue
  // list it is true.
  const isComplete = [...issueList.keys()].every((id) => choices.has(id))

  // Builds a new map instead of changing the old one, because React compares state by reference
  // and would skip the update. Null removes the issue's entry.
  const choose = (id: string, version: ResolvedVersionOption | null) =>
    setChoices((before) => {
      const others = [...before].filter(([other]) => other !== id)
      // The new entry goes to the end: with a and b chosen, choosing again for a gives the order
      // b, a. The order of the map is therefore not that of the rows, and entries should be looked
      // up by id.
      return new Map(version ? [...others, [id, version]] : others)
    })
  // An issue's gameVersionId is only handed to its dropdown. It doesn't count as a choice until
  // the dropdown reports a version.
  return (
    <Dialog
      className="jiraResolveModal"
      dialogHeader={
        <DialogHeader
          title={isCrashType ? t('jiraResolveModal.crash.title') : t('jiraResolveModal.title')}
          onClose={onClose}
        />
      }
      dialogBody={
        <DialogBody>
          <ScrollTable
            isTableDataExist={issueList.size > 0}
            tableHead={() => (
              <tr>
                <TableHeader>
                  {isCrashType
                    ? t('jiraResolveModal.table.crash.title')
                    : t('jiraResolveModal.table.issue.title')}
                </TableHeader>
                <TableHeader>{t('jiraResolveModal.table.version')}</TableHeader>
              </tr>
            )}
            tableContent={() =>
              [...issueList].map(([id, { title, gameVersionId }]) => (
                <tr key={id}>
                  <TableCell>
                    <Text>{title}</Text>
                  </TableCell>
                  <TableCell>
                    <GameVersionSearchableDropdown
                      namespace={namespace}
                      issueId={id}
                      gameVersionId={gameVersionId}
                      onSelectVersion={(version) => choose(id, version)}
                    />
                  </TableCell>
                </tr>
              ))
            }
          />
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          <Button fixed disabled={!isComplete} onClick={() => onSelectedVersionList(choices)}>
            {t('common.next')}
          </Button>
          <Button fixed buttonVariant="secondary" onClick={() => onClose()}>
            {t('common.cancel')}
          </Button>
        </DialogFooter>
      }
    />
  )
}
