/*
 * Links a member's account in two visits to the same dialog. On the first, a button leaves for the
 * tracker's sign-in page. On the second, the address holds a code and a platform, which are sent
 * to the backend once the dialog is mounted. If the account reaches several sites, the site dialog
 * takes over and the choice is saved before success is reported; otherwise success is reported at
 * once.
 */
import { useEffect, useEffectEvent, useState } from 'react'

import type { LinkAccountResources, Resource } from '../../../shared/api/linked-accounts/records.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useLinkedAccountResources } from '../../foundation/state/state.ts'
import {
  useLinkUserAccount,
  useSetLinkAccountResources,
} from '../../page-shell/data/replies/linked-accounts.ts'
import { useQueryParams } from '../../page-shell/hooks/query-params.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  Dialog,
  DialogBody,
  DialogHeader,
  getIAMErrorTranslation,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import { HIDE_JIRA_SERVER_INTEGRATION } from './jira-account.ts'
import { JiraCloudLinkButton, JiraServerLinkButton } from './link-buttons.tsx'
import { SelectAtlassianSiteModal } from './select-site-modal.tsx'
import styles from './sign-in.module.css'

interface JiraConnectModalProps {
  namespace: string
  /** The id under which the hub is registered with the tracker. */
  clientId: string
  close(): void
  onLinkAccountSuccess(): void
  onLinkAccountError(): void
}

/** Sends the member to the tracker's sign-in page. Links the account when they return with a code. */
export function JiraConnectModal(props: JiraConnectModalProps) {
  const { namespace, clientId, close, onLinkAccountSuccess, onLinkAccountError } = props
  const { getSearchQueryStringValue } = useQueryParams()
  // Both values are read from the address on the first render only, so a later change of the
  // address can't alter a link that is under way.
  const [platformId] = useState(() => getSearchQueryStringValue('platform'))
  const [ticket] = useState(() => getSearchQueryStringValue('code'))
  // Set only while a site has to be chosen; it decides which of the two dialogs is rendered.
  const [linked, setLinked] = useState<LinkAccountResources | null>(null)
  const [, keepResources] = useLinkedAccountResources()
  const linking = useLinkUserAccount()
  const choosing = useSetLinkAccountResources()
  const notify = useNotify()

  function finish() {
    notify.success(t('jiraConnectModal.notification.successLinkAccount'))
    onLinkAccountSuccess()
  }
  function warn({ error }: HookError) {
    const line = getIAMErrorTranslation(error)
    // An error without a translation shows no notice.
    if (line) notify.warn(line)
  }

  // As an effect event it sees the current props and callbacks, though the effect doesn't depend
  // on them.
  const link = useEffectEvent(() => {
    // A code without a platform is ignored, since the request needs both.
    if (!ticket || !platformId) return
    void linking.mutate(
      { namespace, platformId, ticket },
      {
        onSuccess(resources) {
          // Two sites need a choice; with one or none there is nothing to ask.
          if (resources.accessibleResources.length > 1) setLinked(resources)
          else finish()
        },
        onError(failure) {
          warn(failure)
          onLinkAccountError()
        },
      },
    )
  })
  // The empty list keeps later renders from sending the code again.
  useEffect(() => link(), [])

  function chooseSite({ accessibleResources }: LinkAccountResources, selectedResource: Resource) {
    const resources = { selectedResource, accessibleResources }
    void choosing.mutate(
      { namespace, platformId, ...resources },
      {
        onSuccess() {
          setLinked(null)
          // The choice is kept in the shared state only after the backend has accepted it.
          keepResources(resources)
          finish()
        },
        onError(failure) {
          // The member is back at the sign-in dialog and can start over. Unlike a failed link,
          // this doesn't call onLinkAccountError.
          setLinked(null)
          warn(failure)
        },
      },
    )
  }

  if (linked) {
    return (
      <SelectAtlassianSiteModal
        accessibleResources={linked.accessibleResources}
        isLoading={choosing.isLoading}
        onContinue={(site) => chooseSite(linked, site)}
      />
    )
  }
  // While the code is being exchanged, a second sign-in can't be started.
  const isDisabled = linking.isLoading
  return (
    <Dialog
      className="jiraConnectModal"
      dialogHeader={<DialogHeader title={t('jiraConnectModal.title')} />}
      dialogBody={
        <DialogBody>
          <p>{t('jiraConnectModalBody.notAuthorized')}</p>
          <div className={styles.row}>
            <JiraCloudLinkButton clientId={clientId} isDisabled={isDisabled} />
            {!HIDE_JIRA_SERVER_INTEGRATION && (
              <JiraServerLinkButton namespace={namespace} isDisabled={isDisabled} />
            )}
            <Button
              buttonVariant="secondary"
              buttonSize="large"
              disabled={isDisabled}
              onClick={() => close()}
            >
              {t('common.cancel')}
            </Button>
          </div>
          {isDisabled && <ThreeDotsLoading />}
        </DialogBody>
      }
    />
  )
}
