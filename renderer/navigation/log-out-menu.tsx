import { useState } from 'react'

import { analyticEvent } from '../foundation/analytics/analytics.ts'
import { AppStateSessionHelper, AppStateUserHelper, useAppStateContainer } from '../foundation/state/state.ts'
import { UserMenu } from '../page-shell/frame/user-menu.tsx'
import { useUploadingBuildsByTrack } from '../page-shell/shared-state/uploading-builds.ts'
import { t } from '../texts/texts.ts'
import { FormDialog } from '../widgets/screen/screen.ts'

interface RunningUpload {
  cancel(): void
  ended: Promise<unknown>
}

/** What else the page knows of the member goes with their session. */
function useLogOut() {
  const container = useAppStateContainer()
  return (): void => {
    analyticEvent.onUserLoggedOut()
    // As long as there is a session, the member's record would only be fetched again.
    const stop = container.subscribe(() => {
      if (container.state.app.session) return
      stop()
      void AppStateUserHelper.clearUser(container)
    })
    AppStateSessionHelper.clearSession()
  }
}

/** The member, and the way out. What they upload cannot go on without them. */
export function LogOutMenu() {
  const logOut = useLogOut()
  const { data: uploads } = useUploadingBuildsByTrack<RunningUpload>()
  const [question, setQuestion] = useState<'asked' | 'answered' | null>(null)

  async function cancelUploads() {
    setQuestion('answered')
    for (const upload of uploads.values()) upload.cancel()
    // Only the member themselves may take back what was made for them.
    await Promise.all([...uploads.values()].map(({ ended }) => ended))
    logOut()
  }
  return (
    <>
      <UserMenu onLogout={() => (uploads.size > 0 ? setQuestion('asked') : logOut())} />
      {question && (
        <FormDialog
          isQuestion
          title={t('navigation.usermenu.logout')}
          action={t('navigation.usermenu.logout')}
          onAction={() => void cancelUploads()}
          isBusy={question === 'answered'}
          onClose={() => setQuestion(null)}
        >
          A build of yours is being uploaded. If you log out now, the upload will be cancelled.
        </FormDialog>
      )}
    </>
  )
}
