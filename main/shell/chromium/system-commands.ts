import { execFile } from 'node:child_process'
import { dirname } from 'node:path'
import type { Recorder } from '../common/recorder.ts'
import type { NotificationOptions, Shell } from '../shell.ts'

type Command = [program: string, ...args: string[]]

export function openCommand(platform: NodeJS.Platform, url: string): Command {
  if (platform === 'win32') return ['rundll32', 'url.dll,FileProtocolHandler', url]
  return [platform === 'darwin' ? 'open' : 'xdg-open', url]
}

export function showCommand(platform: NodeJS.Platform, path: string): Command {
  if (platform === 'win32') return ['explorer.exe', `/select,${path}`]
  if (platform === 'darwin') return ['open', '-R', path]
  return ['xdg-open', dirname(path)]
}

/** The command prints the name of the clicked action once the notification has closed. */
function notifyCommand({ title, body = '', icon, keep }: NotificationOptions): Command {
  const stays = keep ? ['--expire-time=0'] : []
  const picture = icon ? [`--icon=${icon}`] : []
  return ['notify-send', '--wait', '--action=default=Open', ...picture, ...stays, '--', title, body]
}

type SystemCommands = Pick<Shell, 'openExternal' | 'showInFolder' | 'notify'>

/** Runs the desktop's own small programs. Without a display, calls are only recorded. */
export function makeSystemCommands({ note }: Recorder, hasDisplay: boolean): SystemCommands {
  function run([program, ...args]: Command, onOutput?: (output: string) => void): void {
    execFile(program, args, (error, output) => {
      if (error) note('failedCommand', { program, message: error.message })
      else onOutput?.(output)
    }).unref()
  }

  return {
    async openExternal(url) {
      note('openExternal', url)
      if (hasDisplay) run(openCommand(process.platform, new URL(url).href))
    },
    showInFolder(path) {
      note('showInFolder', path)
      if (hasDisplay) run(showCommand(process.platform, path))
    },
    notify(options) {
      const { title, body, keep, onClick } = options
      note('notify', { title, body, keep })
      if (!hasDisplay || !process.env.DBUS_SESSION_BUS_ADDRESS) return false
      run(notifyCommand(options), (output) => {
        if (output.trim() === 'default') onClick?.()
      })
      return true
    },
  }
}
