import type { Shell } from '../shell.ts'
import type { Recorder } from './recorder.ts'

type Scripted<T> = T | Promise<T>

/**
 * The user's answers, one entry for each dialog in the order in which they open. A pending promise keeps its dialog
 * open. Without an entry, a message box closes with its first button, and a file dialog is cancelled.
 */
export interface ScriptedAnswers {
  messageBox: Scripted<number>[]
  openDialog: Scripted<string[] | undefined>[]
  saveDialog: Scripted<string | undefined>[]
}

type StandIns = Pick<Shell, 'messageBox' | 'openDialog' | 'saveDialog' | 'loginItem' | 'urlScheme'>

/** Everything that needs a real desktop: calls are recorded, and dialogs get the scripted answers. */
export function makeStandIns({ note }: Recorder, answers: ScriptedAnswers): StandIns {
  let opensAtLogin = false
  return {
    async messageBox(options) {
      note('messageBox', options)
      return (await answers.messageBox.shift()) ?? 0
    },
    async openDialog(_over, options) {
      note('openDialog', options)
      return answers.openDialog.shift()
    },
    async saveDialog(_over, options) {
      note('saveDialog', options)
      return answers.saveDialog.shift()
    },
    loginItem: {
      set(isOn, exe, args) {
        note('loginItem', { isOn, exe, args })
        opensAtLogin = isOn
      },
      get: () => opensAtLogin,
      hasStartedHub: () => false,
    },
    urlScheme: {
      register: (scheme, command) => note('registerUrlScheme', { scheme, command }),
      unregister: (scheme) => note('unregisterUrlScheme', { scheme }),
    },
  }
}

export function noAnswers(): ScriptedAnswers {
  return { messageBox: [], openDialog: [], saveDialog: [] }
}
