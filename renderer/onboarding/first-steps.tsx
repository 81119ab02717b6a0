import { UnfinishedSetupQuestion } from './entries/unfinished-setup-game-dialog.tsx'
import { Welcome } from './welcome/welcome.tsx'

/** The dialogs for new members and new studios. */
export const FirstSteps = ({ namespace }: { namespace: string }) => (
  <>
    <UnfinishedSetupQuestion namespace={namespace} />
    {/* The key resets the welcome when the member switches to another studio. */}
    <Welcome key={namespace} namespace={namespace} />
  </>
)
