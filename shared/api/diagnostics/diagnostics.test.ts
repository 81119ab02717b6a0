import { expect } from 'vitest'

import { supportOf } from '../../../studio/services/diagnostics.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'

const diagnostic = {
  cli_version: '',
  hub_version: '1.11.0',
  sdk_version: '',
  source_name: 'NimbrelHub',
  user_id: 'ada',
  web_version: '',
  email: '',
  description: '',
}
const passiveDiagnostic = {
  browser_data: null,
  hardware_data: { cores: 16 },
  operating_system_data: 'Windows',
}
const files = { files: [{ filename: 'hub.zip' }] }

checkOperations('diagnostics', operations, ({ world, storage }) => {
  const { namespace } = world
  const session = { ...diagnostic, id: 'ds', isCommitted: false, files: [] }
  supportOf(world).sessions.push(session)
  storage.put('support/ds/hub.zip', 'logs')
  const SESSIONS = `/diagnostic/namespaces/${namespace}/sessions`
  const of = { namespace, dsid: 'ds' }
  return {
    postNewDiagnostic: {
      with: { namespace, diagnostic },
      asks: `POST ${SESSIONS}`,
      body: diagnostic,
      ignoresCallerSignal: true,
      reply: { hub_version: '1.11.0' },
    },
    postPassiveDiagnostic: {
      with: { ...of, passiveDiagnostic },
      asks: `POST ${SESSIONS}/ds`,
      body: passiveDiagnostic,
      ignoresCallerSignal: true,
      after: () => expect(session).toMatchObject({ passive: passiveDiagnostic }),
    },
    postFilesDiagnostic: {
      with: { ...of, files },
      asks: `POST ${SESSIONS}/ds/files`,
      body: files,
      ignoresCallerSignal: true,
      reply: { files: [{ filename: 'hub.zip' }] },
    },
    postCommitDiagnostic: {
      with: { ...of, files },
      asks: `POST ${SESSIONS}/ds/files/commits`,
      body: files,
      ignoresCallerSignal: true,
      after: () => expect(session.isCommitted).toBe(true),
    },
  }
})
