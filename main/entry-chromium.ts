/** Runs the hub as a plain Node process with its page in an installed browser, for machines without Electron. */
import path from 'node:path'

import { startHub } from './start/start.ts'
import { keepHeapSmall, quitOnSignals, logUnhandledErrors, thisMachine } from './frame/this-machine.ts'
import { chromiumShell } from './shell/chromium/chromium-shell.ts'

keepHeapSmall()
logUnhandledErrors()
const app = path.dirname(import.meta.dirname)
const shell = chromiumShell({ pageDir: path.join(app, 'dist/page'), paths: { app } })
quitOnSignals(await startHub({ shell, machine: thisMachine(shell) }))
