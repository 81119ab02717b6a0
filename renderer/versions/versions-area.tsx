import { generatePath, Outlet, useNavigate, useParams } from 'react-router'

import { isUser } from '../foundation/roles/roles.ts'
import { useMember } from '../foundation/state/state.ts'
import { gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { t } from '../texts/texts.ts'
import { InformationDialog, PageBody } from '../widgets/screen/screen.ts'

/**
 * Members with the user role have no access, even with further roles. In a studio that is not their own, members have
 * only that role.
 */
export function VersionsArea() {
  return isUser(useMember().user.roles) ? <VersionPageAccessDeniedDialog /> : <Outlet />
}

function VersionPageAccessDeniedDialog() {
  const { gameId = '' } = useParams()
  const navigate = useNavigate()
  return (
    <PageBody name={t('versionPageAccessDeniedDialog.title')}>
      <InformationDialog
        titleDialog={t('versionPageAccessDeniedDialog.title')}
        bodyDialog={t('versionPageAccessDeniedDialog.body')}
        onClose={() => void navigate(generatePath(gamePath.channels, { gameId }), { replace: true })}
      />
    </PageBody>
  )
}
