import type { ReactNode } from 'react'

import { DeployNotice, SharedRoom } from './card-middle.tsx'
import { useInstallProgress } from './deploys.ts'
import type { Deploy, TellingInstaller } from './deploys.ts'

interface DeployAboveProps<Command> {
  installer: TellingInstaller<Command>
  /** The deploy of the card's build, if there is one. */
  deploy: Deploy<Command> | undefined
  /** For example "Deploying 10.0.4.21". */
  titleOf(command: Command): string
  /** The next step for the member. */
  children: ReactNode
}

/** For platforms whose tools report their progress. While the build is being installed, only the progress is shown. */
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
