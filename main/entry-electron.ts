/** The hub as its users run it. Built into one file, beside the compiled preload script. */
import path from 'node:path'

import { startHub } from './start/start.ts'
import {
  keepHeapSmall,
  quitOnSignals,
  surviveForgottenFailures,
  thisMachine,
  trustSystemCertificates,
} from './frame/this-machine.ts'
import { electronShell } from './shell/electron/electron-shell.ts'

keepHeapSmall()
surviveForgottenFailures()
trustSystemCertificates()
const here = import.meta.dirname
const shell = electronShell({
  // Electron takes the folder of the file that it was started with for the application's.
  appDir: path.resolve(here, '../..'),
  pageDir: path.resolve(here, '../page'),
  preload: path.join(here, 'preload.cjs'),
  scriptRunner: path.join(here, 'script-runner.cjs'),
})
// Not awaited here: Electron gets ready only after this file has run.
void startHub({ shell, machine: thisMachine(shell) }).then(quitOnSignals)
