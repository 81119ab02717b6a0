/** The hub as its users run it. Built into one file, beside the compiled preload script. */
import path from 'node:path'

import { startHub } from './frame/start.ts'
import { surviveForgottenFailures, thisMachine } from './frame/this-machine.ts'
import { electronShell } from './shell/electron/electron-shell.ts'

surviveForgottenFailures()
const here = import.meta.dirname
const shell = electronShell({
  pageDir: path.join(path.dirname(here), 'page'),
  preload: path.join(here, 'preload.cjs'),
})
void startHub({ shell, machine: thisMachine() })
