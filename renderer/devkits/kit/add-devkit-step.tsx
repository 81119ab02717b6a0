import type { ReactNode } from 'react'
import { generatePath, useNavigate } from 'react-router'

import { ConsoleManagerPath } from '../../foundation/vocabulary/hub-routes.ts'
import { t } from '../../texts/texts.ts'
import { NextStep } from './card-middle.tsx'

interface AddDevkitStepProps {
  /** For example "No DevKit Console Available". */
  warning: ReactNode
  /** The platform's tab of the Devices page. */
  devicesPath: `/${string}`
  gameId: string
}

/** Shown in a build's card if this machine knows no devkit. */
export function AddDevkitStep({ warning, devicesPath, gameId }: AddDevkitStepProps) {
  const navigate = useNavigate()
  return (
    <NextStep
      warning={warning}
      action={t('GameInstallation.PS5.addDevkitButton')}
      onClick={() => void navigate(generatePath(ConsoleManagerPath.prefixed(devicesPath), { gameId }))}
    />
  )
}
