import { useNotify } from '../../foundation/overlay/overlay.ts'
import { Button, ButtonSize, ButtonVariant } from '../../widgets/screen/screen.ts'

interface DiscoverButtonProps {
  isDiscovering: boolean
  /** Resolves to whether it was successful. */
  discover(): Promise<boolean>
}

/** Adds all devkits that are found in the network. */
export function DiscoverButton({ isDiscovering, discover }: DiscoverButtonProps) {
  const notify = useNotify()
  async function start(): Promise<void> {
    if (!(await discover())) notify.warn('The devkits of the network could not be added')
  }
  return (
    <Button
      buttonVariant={ButtonVariant.secondary}
      buttonSize={ButtonSize.small}
      isLoading={isDiscovering}
      loadingLabel="Discovering Devkits"
      onClick={() => void start()}
    >
      Discover Devkits
    </Button>
  )
}
