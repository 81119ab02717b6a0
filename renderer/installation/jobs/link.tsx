/** A link that wants a build played does what a member would, one step after another. */
import { UpdateAvailableDialog } from '../dialogs/update-available-dialog.tsx'
import type { CardKnown } from '../face/card-known.ts'
import { sizeOf } from '../records.ts'
import type { CardJob, CardTools } from './card-jobs.ts'
import { install, update } from './install.tsx'
import { orderOf } from './orders.ts'
import { play } from './play.tsx'

export type LinkStep = 'update' | 'install' | 'already playing' | 'play'

/** Null while there is nothing to do but to wait. */
export function nextStepOfLink({
  actions,
  installation: { current, destination },
  subscribed,
  isVersionPage,
}: CardKnown): LinkStep | null {
  if (!subscribed && !isVersionPage) return null
  if (actions.has('update')) return 'update'
  if (actions.has('install')) return 'install'
  if (actions.has('playing')) return 'already playing'
  const isHead = current !== null && current.build.id === destination?.build.id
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
}

/** The link stays while a build comes that can be played here, and is followed on when it is complete. */
export const followLink = (step: LinkStep): CardJob => ({
  gate: 'transfer',
  async run(tools) {
    const hasBegun = await steps[step](tools)
    const isPlayedLater = (step === 'update' || step === 'install') && tools.known.canRunHere
    if (!isPlayedLater || hasBegun === false) tools.dropLink()
  },
})
