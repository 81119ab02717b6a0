/*
 * Draws one dialog with two modes: creating a ticket, or linking an existing one. Both modes write
 * to a single form state, so chosen values survive a change of mode. The board hook supplies the
 * project, and each attempt to store a project leads to a new load of the ticket types. The
 * selected type is derived from that list and the form on every render. The footer button runs the
 * action built for the current mode, and is disabled while there is none.
 */
import clsx from 'clsx'
import { useState } from 'react'

import type { JiraTicket, TicketIssueType } from '../../../shared/api/tickets/records.ts'
import type { FetchState } from '../../foundation/backend/backend.ts'
import { t } from '../../texts/texts.ts'
import {
  AlertV2,
  Button,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  FailedState,
  FormGroup,
  LoadingState,
  Radio,
  RadioGroup,
} from '../../widgets/screen/screen.ts'
import { RowSelect } from './row-select.tsx'
import styles from './form.module.css'
import { TicketFields } from './ticket-fields.tsx'
import type { TicketSubject } from './ticket-fields.tsx'
import { emptyForm, isUnconfigured, makeTicket, nothingOfProject } from './ticket-form.ts'
import type { TicketDraft, TicketForm } from './ticket-form.ts'
import { TicketSearchField } from './ticket-search.tsx'
import type { TicketFinder } from './ticket-search.tsx'
import { useBoard } from './use-board.ts'
import type { StoreBoard, TrackedGame } from './use-board.ts'

interface TicketDialogProps {
  className: string
  game: TrackedGame
  subject: TicketSubject
  issueTypes: FetchState<TrackedGame, TicketIssueType[]>
  finder: TicketFinder
  storeBoard: StoreBoard
  /** Data for the new ticket is still loading. */
  isWaiting?: boolean
  isCreating: boolean
  isLinking: boolean
  /** Both callbacks also get the name of the project that holds the game's tickets. */
  onCreate(ticket: TicketDraft, projectName: string): void
  onLink(ticket: JiraTicket, projectName: string): void
  onClose(): void
}

/** Creates a ticket in the studio's tracker, or finds an existing one. The caller defines what the ticket is about. */
export function TicketDialog(props: TicketDialogProps) {
  const { game, subject, issueTypes, finder, isWaiting, isCreating, isLinking, onClose } = props
  const [isNew, setIsNew] = useState(true)
  const [form, setForm] = useState(emptyForm)
  // Merges into the latest state instead of the rendered one, so two changes in the same event
  // don't undo each other.
  const change = (part: Partial<TicketForm>) => setForm((before) => ({ ...before, ...part }))
  const loadTypes = () => void issueTypes.fetchData(game)
  // The dialog doesn't request the types itself when it opens. The first load follows from storing
  // the project that the game already has, and a game without one loads no types until the member
  // chooses a project.
  const board = useBoard(game, { store: props.storeBoard, onStored: loadTypes })

  const { project } = board
  const types = issueTypes.data ?? []
  // Falls back to the first type while nothing is chosen, and also when the chosen id isn't in the
  // loaded list. It is undefined only if the list is empty.
  const type = types.find(({ id }) => id === form.issueTypeId) ?? types[0]
  // One required field that needs an option but has none blocks creation, because the member could
  // not fill it in.
  const isLocked = type?.required_fields?.some(isUnconfigured) ?? false
  const isLoading = board.isStoring || issueTypes.isFetching

  // Returns the action instead of a flag, so the button's state and its click handler can't
  // disagree. The summary blocks creation only when it is an empty string: null means untouched,
  // and passes.
  function findCreation() {
    const isReady = !isLocked && !isLoading && !isWaiting && form.summary !== ''
    if (!project || !type || !isReady) return undefined
    // Must be ?? and not ||: null takes the subject's text, while an edited text is kept as it is.
    const summary = form.summary ?? subject.summary
    return () => props.onCreate(makeTicket(form, type, summary, project.id), project.name)
  }
  // Linking needs only a ticket. The project may still be unchosen, and its name is then sent as
  // an empty string.
  function findLink() {
    const { ticket } = form
    return ticket ? () => props.onLink(ticket, project?.name ?? '') : undefined
  }
  const act = isNew ? findCreation() : findLink()

  function drawBody() {
    // The error comes before the check for projects, since after a failed first load there may be
    // no projects, and the loading state would hide the retry.
    if (board.error) return <FailedState error={board.error.error} label="Jira" onRefresh={board.reload} />
    if (!board.projects) return <LoadingState />
    if (!isNew) {
      return (
        <TicketSearchField
          label={t('jiraTicketModal.input.label.jiraTicket')}
          game={game}
          finder={finder}
          noTicket="No jira ticket"
          chosen={form.ticket}
          onChoose={(ticket) => change({ ticket })}
        />
      )
    }
    return (
      <FormGroup>
        {isLocked && <AlertV2 type="error" message={t('jiraTicketModal.jiraFieldNotConfigured')} />}
        <RowSelect
          required
          label={t('jiraTicketModal.input.label.projectName')}
          // No options while a choice is being saved: with two requests at once, the backend would keep the one that
          // arrives last.
          rows={isLoading ? [] : board.projects}
          isLoading={isLoading}
          describe={({ id, name }) => ({ value: id, label: name })}
          chosen={project}
          onChoose={(next) => {
            if (!next) return
            // Choosing the same project again resets just the type and the custom entries, because
            // the types are loaded again. Another project also clears the status, priority,
            // assignee, fix versions and link direction. The summary, labels and ticket stay in
            // both cases.
            change(next.id === project?.id ? { issueTypeId: null, entries: {} } : nothingOfProject)
            // This sets the project before its first await, so React applies it together with the
            // reset above, and the new project isn't drawn with the old one's values.
            board.choose(next)
          }}
        />
        {drawFields()}
      </FormGroup>
    )
  }
  function drawFields() {
    if (isLoading) return <LoadingState />
    if (issueTypes.error)
      return <FailedState error={issueTypes.error.error} label="Jira" onRefresh={loadTypes} />
    if (!project || !type) return null
    // The key remounts the fields for another project, which drops local state such as a
    // half-typed search.
    return (
      <TicketFields key={project.id} {...{ game, project, subject, types, type, finder, form, change }} />
    )
  }

  return (
    <Dialog
      className={clsx(props.className, isNew && styles.tall)}
      dialogHeader={
        <>
          <DialogHeader title={t('jiraTicketModal.title')} onClose={onClose} />
          <div className={styles.modes}>
            <RadioGroup name={t('jiraTicketModal.title')}>
              <Radio label="Create ticket" checked={isNew} onClick={() => setIsNew(true)} />
              <Radio label="Link ticket" checked={!isNew} onClick={() => setIsNew(false)} />
            </RadioGroup>
          </div>
        </>
      }
      dialogBody={<DialogBody>{drawBody()}</DialogBody>}
      dialogFooter={
        <DialogFooter>
          <Button fixed disabled={!act} isLoading={isNew ? isCreating : isLinking} onClick={() => act?.()}>
            {isNew ? t('common.create') : t('jiraTicketModal.button.linkIssue')}
          </Button>
          <Button fixed buttonVariant="secondary" onClick={() => onClose()}>
            {t('common.cancel')}
          </Button>
        </DialogFooter>
      }
    />
  )
}
