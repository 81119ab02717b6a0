/*
 * Two buttons that leave the page for a sign-in, one for the cloud and one for a studio's own
 * tracker. Both wrap the same base button, which disables itself before it runs their handler.
 * They differ in how the path back survives: the cloud button sends it along in the address, the
 * other one stores it first.
 */
import clsx from 'clsx'
import { useState } from 'react'
import type { ReactNode } from 'react'
import { useLocation } from 'react-router'

import { useAPIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { CLICK_DATA_EVENTS_WEB } from '../../foundation/vocabulary/click-data.ts'
import { JiraIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import {
  persistRedirectPath,
  requestJiraCloudLoginThenRedirectBack,
  requestJiraServerLoginThenRedirectBack,
} from './jira-account.ts'

interface LinkButtonProps {
  isDisabled?: boolean
  className?: string
}

/**
 * The text and the handler come from the two wrappers; the rest is passed through from their
 * callers.
 */
interface JiraLinkButtonProps extends LinkButtonProps {
  text: ReactNode
  clickData?: string
  onClick(): void
}

/** Can be pressed only once, since the page is about to be left. */
function JiraLinkButton({ text, isDisabled = false, className, onClick, ...button }: JiraLinkButtonProps) {
  // Nothing sets this back, so the button works again only after it is mounted anew.
  const [isUsed, setIsUsed] = useState(false)
  return (
    <Button
      {...button}
      buttonVariant="integration"
      className={clsx('jiraLinkButton', className)}
      icon={<JiraIcon size={16} />}
      disabled={isDisabled || isUsed}
      onClick={() => {
        setIsUsed(true)
        onClick()
      }}
    >
      {text}
    </Button>
  )
}

export function JiraCloudLinkButton({ clientId, ...button }: LinkButtonProps & { clientId: string }) {
  // The query is part of the path back, so a page such as '/crash?page=2' is restored with its
  // parameters.
  const { pathname, search } = useLocation()
  return (
    <JiraLinkButton
      {...button}
      text={t('integration.jira.button.signInJiraCloud')}
      clickData={CLICK_DATA_EVENTS_WEB.NAMESPACE_INTEGRATION_JIRA_SIGN_IN_JIRA_CLOUD}
      onClick={() =>
        requestJiraCloudLoginThenRedirectBack({ clientId, currentPathname: `${pathname}${search}` })
      }
    />
  )
}

export function JiraServerLinkButton({ namespace, ...button }: LinkButtonProps & { namespace: string }) {
  const { getForUnauthorized } = useAPIAsyncParamContext()
  return (
    <JiraLinkButton
      {...button}
      text={t('integration.jira.button.signInJiraServer')}
      onClick={() => {
        // Stored before the redirect, because the page may be gone afterwards.
        persistRedirectPath(window.location.pathname)
        requestJiraServerLoginThenRedirectBack({ namespace, apiParam: getForUnauthorized() })
      }}
    />
  )
}
