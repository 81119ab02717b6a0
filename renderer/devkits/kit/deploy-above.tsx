import type { ReactNode } from 'react'

import { DeployNotice } from './card-middle.tsx'
import { useInstallProgress } from './deploys.ts'
import type { Deploy, TellingInstaller } from './deploys.ts'

interface DeployAboveProps<Command> {
  installer: TellingInstaller<Command>
  /** Where the card's build is going, if it is. */
  deploy: Deploy<Command> | undefined
  /** "Deploying 10.0.4.21" */
  titleOf(command: Command): string
  /** The next step, small where it stands below a build that waits for its turn. */
  children(isSmall: boolean): ReactNode
}

/** For platforms whose tools tell how far an install is. While one runs, there is nothing else to do. */
export function DeployAbove<Command>({ installer, deploy, titleOf, children }: DeployAboveProps<Command>) {
  if (!deploy) return children(false)
  const title = titleOf(deploy.command)
  if (!deploy.isQueued) return <Running installer={installer}>{title}</Running>
  return (
    <>
      <DeployNotice isQueued>{title}</DeployNotice>
      {children(true)}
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
