import { accessSync, constants } from 'node:fs'
import { posix, win32 } from 'node:path'

const NAMES_ON_PATH: Partial<Record<NodeJS.Platform, string[]>> = {
  linux: [
    'chromium',
    'chromium-browser',
    'google-chrome',
    'google-chrome-stable',
    'microsoft-edge',
    'microsoft-edge-stable',
  ],
  win32: ['chrome.exe', 'msedge.exe'],
}

const MAC_APPLICATIONS = ['Chromium', 'Google Chrome', 'Microsoft Edge']
const WINDOWS_PROGRAMS = [
  'Chromium\\Application\\chrome.exe',
  'Google\\Chrome\\Application\\chrome.exe',
  'Microsoft\\Edge\\Application\\msedge.exe',
]

interface Machine {
  platform: NodeJS.Platform
  env: NodeJS.ProcessEnv
  isProgram(path: string): boolean
}

const thisMachine: Machine = { platform: process.platform, env: process.env, isProgram }

/** Returns the path of an installed Chromium, Chrome or Edge, or null. The variable HUB_CHROMIUM overrides it. */
export function findBrowser(machine: Machine = thisMachine): string | null {
  const { env, isProgram: isInstalled } = machine
  if (env.HUB_CHROMIUM) return env.HUB_CHROMIUM
  return [...onPath(machine), ...inUsualPlaces(machine)].find(isInstalled) ?? null
}

function onPath({ platform, env }: Machine): string[] {
  const { delimiter, join } = platform === 'win32' ? win32 : posix
  const folders = (env.PATH ?? env.Path ?? '').split(delimiter).filter(Boolean)
  return (NAMES_ON_PATH[platform] ?? []).flatMap((name) => folders.map((folder) => join(folder, name)))
}

function inUsualPlaces({ platform, env }: Machine): string[] {
  if (platform === 'darwin') {
    const folders = ['/Applications', `${env.HOME}/Applications`]
    return folders.flatMap((folder) =>
      MAC_APPLICATIONS.map((name) => `${folder}/${name}.app/Contents/MacOS/${name}`),
    )
  }
  if (platform === 'win32') {
    const folders = [env.LOCALAPPDATA, env.PROGRAMFILES, env['PROGRAMFILES(X86)']].filter(
      (folder) => !!folder,
    )
    return folders.flatMap((folder) => WINDOWS_PROGRAMS.map((program) => `${folder}\\${program}`))
  }
  return ['/snap/bin/chromium']
}

function isProgram(path: string): boolean {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}
