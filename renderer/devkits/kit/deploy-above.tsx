import type { ReactNode } from 'react'

import { DeployNotice, SharedRoom } from './card-middle.tsx'
import { useInstallProgress } from './deploys.ts'
import type { Deploy, TellingInstaller } from './deploys.ts'

interface DeployAboveProps<Command> {
  installer: TellingInstaller<Command>
  /** Where the card's build is going, if it is. */
  deploy: Deploy<Command> | undefined
  /** "Deploying 10.0.4.21" */
  titleOf(command: Command): string
  /** The next step. */
  children: ReactNode
}

/** For platforms whose tools tell how far an install is. While one runs, there is nothing else to do. */
export function DeployAbove<Command>({ installer, deploy, titleOf, children }: DeployAboveProps<Command>) {
  const title = deploy ? titleOf(deploy.command) : ''
  if (deploy && !deploy.isQueued) return <Running installer={installer}>{title}</Running>
  return (
    <>
      {deploy && <DeployNotice isQueued>{title}</DeployNotice>}
      <SharedRoom isShared={deploy !== undefined}>{children}</SharedRoom>
    </>
  )
}

function Running<Command>({
  installer,
  children,
}: {
  installer: TellingInstaller<Command>
  children: string
}) {
  return <DeployNotice percent={useInstallProgress(installer)}>{children}</DeployNotice>
}
