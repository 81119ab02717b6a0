/** Shown in place of the buttons if a build cannot be deployed. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import { AddDevkitStep } from '../kit/add-devkit-step.tsx'
import { DevkitFailure } from '../kit/card-middle.tsx'
import type { Console } from './console.ts'
import type { ConsoleDevkits } from './devkits.ts'

const packageFaults: Record<string, string> = {
  FindPkgMissing: 'The build has no .pkg file',
  FindPkgAmbiguous: 'The build has several .pkg files',
}

export function NoPackage({ failure }: { failure: ErrorRecord }) {
  const fault = packageFaults[failure.load.sign.replace(/^PS\d/, '')]
  return <DevkitFailure title={fault ?? 'The .pkg file cannot be read'} failure={failure} />
}

/** Leads the member to the Devices page. */
export const NoDevkit = ({ console, gameId }: { console: Console; gameId: string }) => (
  <AddDevkitStep
    warning={
      console.name === 'PS5'
        ? t('GameInstallation.PS5.NoDevkitAlert')
        : t('GameInstallation.PS4.NoDevkitAlert')
    }
    devicesPath={console.devicesPath}
    gameId={gameId}
  />
)

export function useTurnOn({ turnOn }: Pick<ConsoleDevkits, 'turnOn'>) {
  const notify = useNotify()
  return async (address: string): Promise<void> => {
    if ((await turnOn(address)) === false) notify.warn(`${address} could not be powered on`)
  }
}
