/** Runs the sample studio in a separate process, so that a benchmark measures only the hub. */
import { startStudio } from '../../../studio/studio.ts'
import type { BuildOptions } from '../../../studio/world/builders.ts'

/**
 * Without delayMs, or with 0, the studio answers at its normal speed.
 */
export interface StudioPlan {
  build: BuildOptions
  delayMs?: number
}

const { build: options, delayMs } = JSON.parse(process.argv[2]!) as StudioPlan
const studio = await startStudio({ keepsRequests: false })
studio.world.member('Ada Brandt', 'admin')
const { content } = studio.world.game('Comet').build(options)
// Delays just the paths under /storage/, so requests to other paths, such as the sign-in, are not
// slowed by this.
if (delayMs) studio.faults.every('/storage/*', { delayMs })

/**
 * Has to survive JSON, because other processes receive it as text. Its type is derived from this
 * value, so a field added here is known to them at once.
 */
const place = {
  namespace: studio.world.namespace,
  apiParam: studio.apiParam(),
  hubVars: studio.hubVars,
  session: studio.signIn(),
  build: { appId: content.gameId, version: content.displayVersion, infoId: content.infoId },
  firstFileId: content.files[0]?.uuid ?? '',
}
export type StudioPlace = typeof place
process.stdout.write(`${JSON.stringify(place)}\n`)
