import { expect, test } from 'vitest'
import { findBrowser } from './find-browser.ts'
import { openCommand, showCommand } from './system-commands.ts'

const EDGE = 'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe'
const CHROME = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

test.each([
  { platform: 'linux', env: { PATH: '/bin:/usr/bin' }, installed: '/usr/bin/google-chrome' },
  { platform: 'darwin', env: { HOME: '/Users/ada' }, installed: CHROME },
  { platform: 'win32', env: { 'PROGRAMFILES(X86)': 'C:\\Program Files (x86)' }, installed: EDGE },
] as const)('finds an installed browser on $platform', ({ platform, env, installed }) => {
  const machine = { platform, env, isProgram: (path: string) => path === installed }
  expect(findBrowser(machine)).toBe(installed)
  expect(findBrowser({ ...machine, isProgram: () => false })).toBeNull()
  expect(findBrowser({ ...machine, env: { ...env, HUB_CHROMIUM: '/opt/browser' } })).toBe('/opt/browser')
})

test("opens addresses and folders with the system's own programs", () => {
  const url = 'https://example.com/?a=1&b=2'
  expect(openCommand('linux', url)).toEqual(['xdg-open', url])
  expect(openCommand('win32', url)).toEqual(['rundll32', 'url.dll,FileProtocolHandler', url])
  expect(showCommand('linux', '/games/comet/game.exe')).toEqual(['xdg-open', '/games/comet'])
  expect(showCommand('darwin', '/games/comet')).toEqual(['open', '-R', '/games/comet'])
})
