/** Carries out a link that asks to download or play a build, one step after another. */
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { UpdateAvailableDialog } from '../dialogs/update-available-dialog.tsx'
import type { CardKnown } from '../face/card-known.ts'
import { sizeOf } from '../card-builds.ts'
import type { CardJob, CardTools } from './card-jobs.ts'
import { install, update } from './install.tsx'
import { orderOf } from './orders.ts'
import { play } from './play.tsx'

export type LinkWish = 'play' | 'download'
type LinkStep = 'update' | 'install' | 'already playing' | 'play' | 'nothing more'

/** Null while there is nothing to do but wait. */
export function nextStepOfLink(
  { actions, installation: { current, destination }, subscribed, isVersionPage }: CardKnown,
  wish: LinkWish,
): LinkStep | null {
  if (!subscribed && !isVersionPage) return null
  if (actions.has('update')) return 'update'
  if (actions.has('install')) return 'install'
  const isHead = current !== null && current.build.id === destination?.build.id
  if (wish === 'download') return isHead ? 'nothing more' : null
  if (actions.has('playing')) return 'already playing'
  return isHead && actions.has('execute') ? 'play' : null
}

async function updateFirst(tools: CardTools): Promise<boolean> {
  const { installation } = tools.known
  const order = orderOf(installation)
  if (!order || !installation.destination) return false
  const buildSize = sizeOf(installation.destination)
  const folder = installation.current?.folder ?? ''
  const isWanted = await tools.ask<true>((question) => (
    <UpdateAvailableDialog order={order} buildSize={buildSize} folder={folder} {...question} />
  ))
  return isWanted !== null && (await update.run(tools)) === true
}

const steps: Record<LinkStep, (tools: CardTools) => Promise<unknown>> = {
  update: updateFirst,
  install: (tools) => install.run(tools),
  'already playing': async ({ notify }) => notify.warn("Unable to start the game that's currently running."),
  play: (tools) => play.run(tools),
  'nothing more': async () => {},
}

/** Logged for support, in case a link seems to have done nothing. */
const STARTED: Partial<Record<LinkStep, string>> = {
  install: 'Build is not downloaded, start downloading...',
  'already playing': "Unable to start the game that's currently running.",
  play: 'Playing game from deeplink.',
}

function logStep(step: LinkStep, { known }: CardTools): void {
  const info = STARTED[step]
  const message = { info, trackId: known.installation.track?.id }
  const type = step === 'already playing' ? 'error' : 'debug'
  if (info) fileLogger({ scope: 'InstallationView / deeplinkPlay', type, message })
}

/**
 * If the build has to be downloaded before it can be played here, the link's request stays, and is continued when the
 * download is complete.
 */
export const followLink = (step: LinkStep, wish: LinkWish, until?: AbortSignal): CardJob => ({
  gate: 'transfer',
  until,
  async run(tools) {
    logStep(step, tools)
    const hasBegun = await steps[step](tools)
    const isComing = step === 'update' || step === 'install'
    const isPlayedLater = wish === 'play' && isComing && tools.known.canRunHere
    if (!isPlayedLater || hasBegun === false) tools.dropLink()
  },
})
