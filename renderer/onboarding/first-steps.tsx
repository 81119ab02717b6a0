import { UnfinishedSetupQuestion } from './entries/unfinished-setup-game-dialog.tsx'

/** What lies over the hub's pages while a member or a studio is new. */
export const FirstSteps = ({ namespace }: { namespace: string }) => (
  <UnfinishedSetupQuestion namespace={namespace} />
)
