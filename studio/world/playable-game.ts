/**
 * A small game that really runs on this machine, no matter which platform its build is for. It prints its arguments
 * and its environment, and exits. Its options are:
 *
 *   --stay             runs until it is killed
 *   --exit-code=N      exits with this code
 *   --report=FILE      also writes its output to this file
 *
 * If the studio was started with `SAMPLE_GAME_SECONDS`, the game runs for that long. Its own environment comes from the
 * hub alone.
 */
import { makeProgram } from '../../test/tools/place-program.ts'
import { given } from '../content/content.ts'
import type { FileSource } from './builders.ts'
import { zipOf } from './zip.ts'

export interface PlayableGame {
  files: Record<string, FileSource>
  entryPoint: string
  launchArguments: string
}

export function playableGame(name: string, platform: NodeJS.Platform = process.platform): PlayableGame {
  if (platform === 'win32') return windowsGame(name)
  if (platform !== 'darwin') {
    return { files: { [`${name}.sh`]: script(name) }, entryPoint: `${name}.sh`, launchArguments: '' }
  }
  const bundle = `${name}.app/Contents`
  const archive = zipOf({
    [`${bundle}/Info.plist`]: { text: propertyList(name) },
    [`${bundle}/MacOS/${name}`]: { text: script(name), isProgram: true },
  })
  return { files: { [`${name}.zip`]: archive }, entryPoint: `${name}.zip`, launchArguments: '' }
}

const secondsOpen = () => Number(process.env['SAMPLE_GAME_SECONDS'] ?? 0)

const script = (name: string) => `#!/bin/sh
report=/dev/null
code=0
stay=
for argument in "$@"; do
  case "$argument" in
    --report=*) report=\${argument#--report=} ;;
    --exit-code=*) code=\${argument#--exit-code=} ;;
    --stay) stay=yes ;;
  esac
done
{
  echo "${name} starts"
  for argument in "$@"; do echo "argument: $argument"; done
  env | sed 's/^/environment: /'
} | tee "$report"
if [ "$stay" ]; then exec sleep 86400; fi
sleep ${secondsOpen()}
exit "$code"
`

/** Windows starts only real programs, so this one contains the script. */
function windowsGame(name: string): PlayableGame {
  const files = { [`${name}.exe`]: given(makeProgram('-e', nodeScript(name), '--')) }
  return { files, entryPoint: `${name}.exe`, launchArguments: '' }
}

const nodeScript = (name: string) => `const options = process.argv.slice(1)
const valueOf = (option) => options.find((text) => text.startsWith(option + '='))?.slice(option.length + 1)
const lines = [
  ${JSON.stringify(`${name} starts`)},
  ...options.map((option) => 'argument: ' + option),
  ...Object.entries(process.env).map(([key, value]) => 'environment: ' + key + '=' + value),
].join('\\n')
console.log(lines)
if (valueOf('--report')) require('node:fs').writeFileSync(valueOf('--report'), lines + '\\n')
if (options.includes('--stay')) setInterval(() => {}, 60_000)
setTimeout(() => {}, ${secondsOpen()} * 1000)
process.exitCode = Number(valueOf('--exit-code') ?? 0)
`

const propertyList = (name: string) => `<?xml version="1.0" encoding="UTF-8"?>
<plist version="1.0"><dict>
<key>CFBundleExecutable</key><string>${name}</string>
<key>CFBundleIdentifier</key><string>example.northlight.${name.toLowerCase().replaceAll(/[^a-z0-9]/g, '')}</string>
<key>CFBundleName</key><string>${name}</string>
<key>CFBundlePackageType</key><string>APPL</string>
</dict></plist>
`
