/*
 * Checks the ticket calls one by one against a table of expected requests and replies, then runs
 * the whole sequence on a started studio: create, commit too early, upload, commit again.
 */
import { expect, test } from 'vitest'

import { supportOf } from '../../../studio/services/diagnostics.ts'
import { startStudio } from '../../../studio/studio.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import { isLeft } from '../../core/result.ts'
import * as operations from './operations.ts'

const ticket = {
  description: 'Nothing happens.',
  email: 'ada@northlight.example',
  files: [{ filename: 'screen.png' }],
  source_name: 'NimbrelHub',
  source_version: '1.11.0',
  summary: 'Play does not start',
  session_id: '',
}

checkOperations('support-tickets', operations, ({ world }) => {
  const TICKETS = `/diagnostic/namespaces/${world.namespace}/tickets`
  // This ticket lists no files, so its commit has no upload to wait for. `files: []` must follow
  // the spread to replace the list that comes from `ticket`.
  supportOf(world).tickets.push({ ...ticket, id: 't', isCommitted: false, files: [] })
  return {
    postNewTicket: {
      with: { namespace: world.namespace, ticket },
      asks: `POST ${TICKETS}`,
      body: ticket,
      reply: { files: [{ filename: 'screen.png' }] },
    },
    postCommitTicket: {
      with: { namespace: world.namespace, ticketId: 't' },
      asks: `POST ${TICKETS}/t/commits`,
      body: {},
      reply: { created_jira_issue_page_url: 'https://support.example/browse/HELP-1' },
    },
  }
})

test('a ticket can be committed only after its files are uploaded', async () => {
  const studio = await startStudio()
  const of = { apiParam: studio.apiParam(), namespace: studio.world.namespace }
  const made = await operations.postNewTicket({ ...of, ticket })
  if (isLeft(made)) throw new Error(made.left.load.data.detail)
  const { id: ticketId, files } = made.right
  expect(await operations.postCommitTicket({ ...of, ticketId })).toMatchObject({ _tag: 'Left' })
  // The picture goes straight to the address from the create reply, with a plain `fetch`. The same
  // commit gives a Left before this upload and a Right after it.
  await fetch(files[0]!.upload_url, { method: 'PUT', body: 'picture' })
  expect(await operations.postCommitTicket({ ...of, ticketId })).toMatchObject({ _tag: 'Right' })
  await studio.stop()
})
