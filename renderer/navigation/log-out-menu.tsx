import { useState } from 'react'

import { analyticEvent } from '../foundation/analytics/analytics.ts'
import { AppStateSessionHelper, AppStateUserHelper, useAppStateContainer } from '../foundation/state/state.ts'
import { UserMenu } from '../page-shell/frame/user-menu.tsx'
import { useUploadingBuildsByTrack } from '../page-shell/shared-state/uploading-builds.ts'
import { t } from '../texts/texts.ts'
import { FormDialog } from '../widgets/screen/screen.ts'

interface RunningUpload {
  /** Once all files are sent, the studio needs nobody any more. */
  read(): { areSent: boolean }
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
  const { data } = useUploadingBuildsByTrack<RunningUpload>()
  const [question, setQuestion] = useState<'asked' | 'answered' | null>(null)

  const findUploads = () => [...data.values()].filter((upload) => !upload.read().areSent)

  async function cancelUploads() {
    setQuestion('answered')
    const uploads = findUploads()
    for (const upload of uploads) upload.cancel()
    // Only the member themselves may take back what was made for them.
    await Promise.all(uploads.map(({ ended }) => ended))
    logOut()
  }
  return (
    <>
      <UserMenu onLogout={() => (findUploads().length > 0 ? setQuestion('asked') : logOut())} />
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
