import { useState } from 'react'

import { analyticEvent } from '../foundation/analytics/analytics.ts'
import { AppStateSessionHelper, AppStateUserHelper, useAppStateContainer } from '../foundation/state/state.ts'
import { UserMenu } from '../page-shell/frame/user-menu.tsx'
import { useUploadingBuildsByTrack } from '../page-shell/shared-state/uploading-builds.ts'
import { t } from '../texts/texts.ts'
import { FormDialog } from '../widgets/screen/screen.ts'

interface RunningUpload {
  /** True once all files are sent. The studio then finishes the upload without the member. */
  read(): { areSent: boolean }
  cancel(): void
  ended: Promise<unknown>
}

/** Ends the session and forgets the member's record. All other data of the member is dropped with the session. */
function useLogOut() {
  const container = useAppStateContainer()
  return (): void => {
    analyticEvent.onUserLoggedOut()
    // While there is a session, a cleared record would only be fetched again.
    const stop = container.subscribe(() => {
      if (container.state.app.session) return
      stop()
      void AppStateUserHelper.clearUser(container)
    })
    AppStateSessionHelper.clearSession()
  }
}

/** The member's menu. Logging out cancels the member's uploads, so it asks first. */
export function LogOutMenu() {
  const logOut = useLogOut()
  const { data } = useUploadingBuildsByTrack<RunningUpload>()
  const [question, setQuestion] = useState<'asked' | 'answered' | null>(null)

  const findUploads = () => [...data.values()].filter((upload) => !upload.read().areSent)

  async function cancelUploads() {
    setQuestion('answered')
    const uploads = findUploads()
    for (const upload of uploads) upload.cancel()
    // Wait for the clean-up in the studio: it needs the session of the member who started the upload.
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
          You are still uploading a build. If you log out now, the upload will be cancelled.
        </FormDialog>
      )}
    </>
  )
}
