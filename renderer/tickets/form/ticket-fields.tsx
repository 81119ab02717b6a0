/*
 * Draws the inputs for a new ticket, guided by the selected type: its key lists decide which
 * standard fields appear and which are marked as required. Values live in the caller's form, and
 * each input reports its part through the change callback. Options come from tracker requests made
 * for the game, mostly together with the project. Assignees and linked tickets are searched while
 * the member types, so those inputs keep their search text locally. Fix versions and ticket links
 * are limited to crashes.
 */
import type { ReactNode } from 'react'

import type { Project } from '../../../shared/api/project-boards/records.ts'
import type { TicketIssueType } from '../../../shared/api/tickets/records.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { getCommonValidationErrorMessage } from '../../foundation/validation/messages.ts'
import { LogIcon, VideoIcon } from '../../icons/core/core-icons.ts'
import {
  useJiraAssigneeList,
  useJiraFixVersionsList,
  useJiraIssueLinkTypesList,
  useJiraLabelList,
  useJiraPriorityList,
  useJiraStatusList,
} from '../../page-shell/data/replies/tracker.ts'
import { t } from '../../texts/texts.ts'
import { FormInput, ReadText } from '../../widgets/screen/screen.ts'
import { CustomFieldInput } from './custom-field-input.tsx'
import { RowSelect, RowsSelect } from './row-select.tsx'
import { customFieldsOf } from './ticket-form.ts'
import type { LinkDirection, TicketForm } from './ticket-form.ts'
import { TicketSearchField } from './ticket-search.tsx'
import type { TicketFinder } from './ticket-search.tsx'
import styles from './form.module.css'
import type { TrackedGame } from './use-board.ts'
import { useTypedSearch } from './use-typed-search.ts'

/** The crash or feedback that the new ticket is about. */
export interface TicketSubject {
  /** The default summary of the ticket. The member can change it. */
  summary: string
  /** Shown read-only. */
  description: string
  files: readonly { name: string; download_url: string }[]
  /** Tickets of crashes can also have fix versions and links to other tickets. */
  isCrash: boolean
}

/**
 * The type is already resolved by the caller, so it is set even while the form's issueTypeId is
 * null. The change callback takes only the fields that differ, and the rest of the form stays.
 */
export interface TicketFieldsProps {
  game: TrackedGame
  project: Project
  subject: TicketSubject
  types: readonly TicketIssueType[]
  type: TicketIssueType
  finder: TicketFinder
  form: TicketForm
  change(part: Partial<TicketForm>): void
}

/**
 * Describes a row for a select: the id identifies it, and the name is what the member sees.
 */
const named = ({ id, name }: { id: string; name: string }) => ({ value: id, label: name })

/** The fields of the selected ticket type. */
export function TicketFields(props: TicketFieldsProps) {
  const { game, project, subject, types, type, form, change } = props
  const { namespace, platformId } = game
  // Statuses, priorities and fix versions depend on the project. Labels are requested without it,
  // which fits the form: labels survive a change of project.
  const asked = { namespace, platformId, projectId: project.id }
  const statuses = useAnswer(useJiraStatusList(), asked)
  const labels = useAnswer(useJiraLabelList(), { namespace, platformId })
  const priorities = useAnswer(useJiraPriorityList(), asked)
  // For a subject other than a crash there is nothing to ask for, so null takes the place of the
  // request. The hook itself must still be called on each render, as React requires a stable order
  // of hooks.
  const fixVersions = useAnswer(useJiraFixVersionsList(), subject.isCrash ? asked : null)
  // A standard field is drawn if the type lists its key here. Being required is a separate list,
  // so a key that is only in that one doesn't make a field appear.
  const has = (field: string) => type.applied_standard_field_keys.includes(field)
  const needs = (field: string) => type.required_field_keys.includes(field)
  const summaryLabel = t('jiraTicketModal.input.label.summary')
  // Status is drawn without asking the type, and is marked as required only for crashes. Types
  // named "Subtask" or "Sub-task" are left out of the choice: the first hyphen is removed before
  // the comparison, which is case-sensitive. Choosing a type also empties the custom entries,
  // since they are stored by field key and belong to the previous type. The inputs of custom
  // fields have the type id in their key, so a field that two types share is remounted as well.
  return (
    <>
      <RowSelect
        required
        label={t('jiraTicketModal.input.label.issueType')}
        rows={types.filter(({ name }) => name.replace('-', '') !== 'Subtask')}
        describe={named}
        chosen={type}
        onChoose={(next) => next && change({ issueTypeId: next.id, entries: {} })}
      />
      {has('summary') && (
        <FormInput
          label={summaryLabel}
          required={needs('summary')}
          value={form.summary ?? subject.summary}
          onChange={({ target }) => change({ summary: target.value })}
          errorMessage={
            form.summary === '' &&
            getCommonValidationErrorMessage('empty', { fieldName: summaryLabel.toLowerCase() })
          }
        />
      )}
      {has('description') && (
        <ReadPart title={t('jiraTicketModal.input.label.description')}>
          <ReadText label={t('jiraTicketModal.input.label.description')}>{subject.description}</ReadText>
        </ReadPart>
      )}
      <RowSelect
        isClearable
        label={t('jiraTicketModal.input.label.status')}
        required={subject.isCrash && needs('status')}
        isLoading={statuses.isFetching}
        rows={statuses.data ?? []}
        describe={named}
        chosen={form.status}
        onChoose={(status) => change({ status })}
      />
      {has('labels') && (
        <RowsSelect
          label={t('jiraTicketModal.input.label.label')}
          placeholder={t('jiraTicketModal.input.label.label.placeholder')}
          required={needs('labels')}
          rows={labels.data?.values}
          describe={(label) => ({ value: label, label })}
          chosen={form.labels}
          onChoose={(chosen) => change({ labels: chosen })}
        />
      )}
      {has('priority') && (
        <RowSelect
          isClearable
          label={t('jiraTicketModal.input.label.priority')}
          placeholder={t('jiraTicketModal.input.label.priority.placeholder')}
          required={needs('priority')}
          rows={priorities.data ?? []}
          describe={({ id, name, iconUrl }) => ({
            value: id,
            label: <Pictured picture={iconUrl} size={16} name={name} />,
          })}
          filterOption={({ data }, text) => holdsText(data.row.name, text)}
          chosen={form.priority}
          onChoose={(priority) => change({ priority })}
        />
      )}
      {has('assignee') && <AssigneeSelect {...props} isRequired={needs('assignee')} />}
      {subject.isCrash && has('fixVersions') && (
        <RowsSelect
          isClearable
          label={t('jiraTicketModal.input.label.fixversions')}
          placeholder={t('jiraTicketModal.input.label.fixversions.placeholder')}
          required={needs('fixVersions')}
          rows={fixVersions.data ?? []}
          describe={named}
          chosen={form.fixVersions}
          onChoose={(chosen) => change({ fixVersions: chosen })}
        />
      )}
      {subject.isCrash && has('issuelinks') && <TicketLink {...props} isRequired={needs('issuelinks')} />}
      {customFieldsOf(type).map((custom) => (
        <CustomFieldInput
          key={`${type.id} ${custom.field.key}`}
          custom={custom}
          entries={form.entries}
          onChange={(entry) => change({ entries: { ...form.entries, [custom.field.key]: entry } })}
        />
      ))}
      {has('attachment') && <AttachedFiles files={subject.files} />}
    </>
  )
}

/**
 * Ignores case and spaces around the typed text, so " HIGH " finds "Highest". An empty text
 * matches every name.
 */
const holdsText = (name: string, text: string) => name.toLowerCase().includes(text.trim().toLowerCase())

/**
 * The image has an empty alt text because the name stands next to it, and a screen reader would
 * otherwise read it twice. Without a picture address only the name is drawn.
 */
const Pictured = ({ picture, size, name }: { picture: string; size: number; name: string }) => (
  <span className={styles.pictured}>
    {picture && <img src={picture} alt="" width={size} height={size} />}
    {name}
  </span>
)

/**
 * Whether the field is required is worked out by TicketFields, which already has the type's key
 * lists at hand.
 */
interface FieldProps extends TicketFieldsProps {
  isRequired: boolean
}

/**
 * Filters in two steps: the tracker searches for the settled text, then the rows are narrowed here
 * by what is in the field right now. While the member types on, results of the previous search
 * that no longer match disappear at once. The spread field props turn off the select's own filter,
 * so this one is needed.
 */
function AssigneeSelect({ game, project, form, change, isRequired }: FieldProps) {
  const { query, field, isSettling } = useTypedSearch()
  const { namespace, platformId } = game
  // For assignees, the tracker expects the project's key instead of its id.
  const asked = { namespace, platformId, projectId: project.key }
  // The query is null until the text has three characters, and then there is no search to make.
  const people = useAnswer(useJiraAssigneeList(), query === null ? null : { ...asked, query })
  return (
    <RowSelect
      {...field}
      isClearable
      label={t('jiraTicketModal.input.label.assignee')}
      placeholder={t('jiraTicketModal.input.label.assignee.placeholder')}
      required={isRequired}
      isLoading={people.isFetching || isSettling}
      rows={people.data?.filter(({ displayName }) => holdsText(displayName, field.inputValue))}
      describe={({ accountId, displayName, avatarUrls }) => ({
        value: accountId,
        label: <Pictured picture={avatarUrls['24x24']} size={24} name={displayName} />,
      })}
      chosen={form.assignee}
      onChoose={(assignee) => change({ assignee })}
    />
  )
}

/** Selects another ticket, and the type of the link to it. */
function TicketLink({ game, project, finder, form, change, isRequired }: FieldProps) {
  // The ticket and the direction are stored separately. A ticket without a direction is still sent
  // as a link that has only keys, while a direction without a ticket sends no link.
  const { namespace, platformId } = game
  const types = useAnswer(useJiraIssueLinkTypesList(), { namespace, platformId, projectId: project.id })
  // Each link type gives two options, with all inward texts listed before the outward ones. A type
  // with "is duplicated by" and "duplicates" can thus be chosen from either side. Both options
  // share the type's id, so the option value below combines the id with the text.
  const directions = (['inward', 'outward'] as const).flatMap((side) =>
    (types.data ?? []).map((type): LinkDirection => ({ type, text: type[side] })),
  )
  return (
    <div className={styles.link}>
      <RowSelect
        isClearable
        label={t('jiraTicketModal.input.label.linkedissuetype')}
        placeholder={t('jiraTicketModal.input.label.linkedissuetype.placeholder')}
        required={isRequired}
        rows={directions}
        describe={({ type, text }) => ({ value: `${type.id} ${text}`, label: text })}
        chosen={form.linkDirection}
        onChoose={(linkDirection) => change({ linkDirection })}
      />
      <TicketSearchField
        isClearable
        game={game}
        finder={finder}
        noTicket={t('jiraTicketModal.input.jiraTicket.noOptions')}
        chosen={form.ticket}
        onChoose={(ticket) => change({ ticket })}
      />
    </div>
  )
}

/**
 * A titled section for content that the member can read but not edit.
 */
const ReadPart = ({ title, children }: { title: string; children: ReactNode }) => (
  <section>
    <h3 className={styles.heading}>{title}</h3>
    {children}
  </section>
)

/**
 * Lists the files as downloads. The name serves as the React key too, so names must be unique
 * within one ticket.
 */
const AttachedFiles = ({ files }: Pick<TicketSubject, 'files'>) => (
  <ReadPart title="Attached File">
    {files.map(({ name, download_url: address }) => {
      // Looks for "webm" anywhere in the name, not just at its end: "replay.webm" gets the video
      // icon, and "game.log" gets the log icon.
      const Icon = name.includes('webm') ? VideoIcon : LogIcon
      return (
        <a key={name} className={styles.file} href={address} download={name} target="_blank" rel="noreferrer">
          <Icon size={16} />
          {name}
        </a>
      )
    })}
  </ReadPart>
)
