/**
 * Replaces the iOS device tools that the hub ships with:
 *
 *   node ios-tools.ts HOME idevice_id
 *   node ios-tools.ts HOME idevicename -u UDID
 *   node ios-tools.ts HOME ideviceinstaller install game.ipa --udid UDID
 *
 * HOME is the folder with the connected devices.
 */
import { listPlugged } from '../devkits/desk.ts'
import type { SampleDevkit } from '../devkits/desk.ts'
import { openRun } from '../devkits/tool-run.ts'

export interface SampleIosDevice extends SampleDevkit {
  name: string
}

const [home, tool, ...args] = process.argv.slice(2)
if (!home || !tool) throw new Error('Usage: ios-tools HOME TOOL …')

const run = await openRun(home, tool, args)
const devices = await listPlugged<SampleIosDevice>(home)

function fail(reason: string): never {
  run.complain(`ERROR: ${reason}\n`)
  process.exit(1)
}

async function tellName(udid: string): Promise<void> {
  const device = devices.find(({ address }) => address === udid)
  await run.say(`${(device ?? fail(`No device found with udid ${udid}.`)).name}\n`)
}

async function install(file: string, udid: string): Promise<void> {
  await run.say(`Copying '${file}' to device...\n`)
  const hasArrived = await run.install(udid, file, (percent) =>
    run.say(`${JSON.stringify({ status: 'InstallingApplication', progress: percent })}\n`),
  )
  if (!hasArrived) fail(`Device ${udid} has disconnected.`)
}

if (tool === 'idevice_id') await run.say(devices.map(({ address }) => `${address} (USB)\n`).join(''))
else if (tool === 'idevicename') await tellName(args[1] ?? '')
else if (tool === 'ideviceinstaller') await install(args[1] ?? '', args[3] ?? '')
else fail(`unknown tool ${tool}`)
