/** The hub as a plain Node process with its page in an installed browser, for machines without Electron. */
import path from 'node:path'

import { startHub } from './frame/start.ts'
import { surviveForgottenFailures, thisMachine } from './frame/this-machine.ts'
import { chromiumShell } from './shell/chromium/chromium-shell.ts'

surviveForgottenFailures()
const app = path.dirname(import.meta.dirname)
const shell = chromiumShell({ pageDir: path.join(app, 'dist/page'), paths: { app } })
const hub = await startHub({ shell, machine: thisMachine() })
process.once('SIGINT', hub.quit)
process.once('SIGTERM', hub.quit)
