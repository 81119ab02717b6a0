import { useState } from 'react'
import type { ReactNode } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useIsOpen, useTask } from '../../foundation/hooks/hooks.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import type { Account } from '../accounts/accounts.ts'
import { useLogins } from '../accounts/logins.ts'
import { AccountSection } from './account-section.tsx'
import { ArgumentsSection } from './arguments-section.tsx'
import { useOwnArguments } from './use-own-arguments.ts'
import type { BuildWithArguments } from './use-own-arguments.ts'

export interface CustomPlayParam {
  options: {
    isWithLaunchArgument?: boolean
    isWithTarvexAccount?: boolean
    enableLaunchWithTXCloudAccount?: boolean
    /** Why this kind of build can't be started with an account. */
    enableLaunchWithTXCloudAccountDisableReason?: ReactNode
  }
  /** Shown at the top of the dialog. */
  errorMessage?: ReactNode
  onLaunch(start: { launchArgument: string; additionalEnvVars: Record<string, string> }): unknown
}

export interface CustomPlayDialogProps extends BuildWithArguments {
  namespace: string
  gameId: string
  platformId: number
  param: CustomPlayParam
  onClose(): void
}

/** Lets the member choose launch arguments or a test account. The caller then starts the build in `onLaunch`. */
export function CustomPlayDialog({ param, onClose, platformId, ...build }: CustomPlayDialogProps) {
  const { options, errorMessage, onLaunch } = param
  const game = { namespace: build.namespace, gameId: build.gameId }
  const own = useOwnArguments(build)
  const logins = useLogins(game)
  const [account, setAccount] = useState<Account | null>(null)
  const { isBusy: isLaunching, run } = useTask()
  const isOpen = useIsOpen()
  const isSigningIn = account !== null && logins.of(account.email)?.phase === 'running'

  async function launch() {
    const login = account && (await logins.login(account))
    if (account && (!login || isLeft(login))) return
    const code = login && !isLeft(login) && login.right?.v1.code
    const { toLaunch, toLaunchUnasked } = await own.whenLoaded()
    // The member may have cancelled during these requests.
    if (!isOpen.current) return
    onLaunch({
      launchArgument: options.isWithLaunchArgument ? toLaunch : toLaunchUnasked,
      additionalEnvVars: code ? { VANTOR_AUTHORIZATION_CODE: code } : {},
    })
    onClose()
  }

  return (
    <FormDialog
      title={titleOf(options)}
      action="Launch"
      onAction={() => run(launch)}
      isBusy={isLaunching || isSigningIn}
      canLeaveWork
      onClose={onClose}
    >
      {errorMessage}
      {options.isWithLaunchArgument && <ArgumentsSection {...game} platformId={platformId} own={own} />}
      {options.isWithTarvexAccount && (
        <AccountSection
          {...game}
          isEnabled={options.enableLaunchWithTXCloudAccount ?? false}
          disableReason={options.enableLaunchWithTXCloudAccountDisableReason}
          chosen={account}
          logins={logins}
          onChoose={setAccount}
        />
      )}
    </FormDialog>
  )
}

function titleOf({ isWithTarvexAccount, isWithLaunchArgument }: CustomPlayParam['options']): string {
  if (isWithTarvexAccount) return t('AppComponent.gameInstallation.playWithTarvexAccount')
  if (isWithLaunchArgument) return t('AppComponent.gameInstallation.playWithLaunchArguments')
  return t('AppComponent.gameInstallation.playWithAdditionalOptionsAsTitle')
}
