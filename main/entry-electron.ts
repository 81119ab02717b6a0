/** Runs the hub in Electron, as members do. The build makes one file of it, beside the compiled preload script. */
import path from 'node:path'

import { startHub } from './start/start.ts'
import {
  keepHeapSmall,
  quitOnSignals,
  logUnhandledErrors,
  thisMachine,
  trustSystemCertificates,
} from './frame/this-machine.ts'
import { electronShell } from './shell/electron/electron-shell.ts'

keepHeapSmall()
logUnhandledErrors()
trustSystemCertificates()
const here = import.meta.dirname
const shell = electronShell({
  // By itself, Electron would take the folder of this file for the application's folder.
  appDir: path.resolve(here, '../..'),
  pageDir: path.resolve(here, '../page'),
  preload: path.join(here, 'preload.cjs'),
  scriptRunner: path.join(here, 'script-runner.cjs'),
})
// Don't await this: Electron becomes ready only after this file has run.
void startHub({ shell, machine: thisMachine(shell) }).then(quitOnSignals)
