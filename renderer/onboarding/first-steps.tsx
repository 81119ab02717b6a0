import { UnfinishedSetupQuestion } from './entries/unfinished-setup-game-dialog.tsx'
import { Welcome } from './welcome/welcome.tsx'

/** What lies over the hub's pages while a member or a studio is new. */
export const FirstSteps = ({ namespace }: { namespace: string }) => (
  <>
    <UnfinishedSetupQuestion namespace={namespace} />
    {/* Another studio welcomes the member anew. */}
    <Welcome key={namespace} namespace={namespace} />
  </>
)
