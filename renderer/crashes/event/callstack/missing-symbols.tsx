import { buildSettings } from '../../../../shared/build-settings.ts'
import { useAnswer } from '../../../foundation/backend/backend.ts'
import { useBuild } from '../../../page-shell/data/replies/builds.ts'
import { t } from '../../../texts/texts.ts'
import { TextBox } from '../../../widgets/screen/screen.ts'
import { OutsideLink } from '../outside-link.tsx'
import styles from './callstack.module.css'

const guide = buildSettings.links.buildServerGuide

interface MissingSymbolsProps {
  namespace: string
  gameId: string
  gameVersionId: string
  buildId: string
}

/** Warns if the build has no debug symbols. Its callstacks then contain only addresses. */
export function MissingSymbols({ namespace, gameId, gameVersionId, buildId }: MissingSymbolsProps) {
  const build = useAnswer(useBuild(), buildId && { namespace, gameId, gameVersionId, gameBuildId: buildId })
  if (build.data?.pdb_size !== 0) return null
  return (
    <TextBox
      className={styles.missingSymbols}
      messageBoxVariant="warning"
      iconSize={18}
      title={t('crashDetailPage.callstack.pdbFilesNotFound')}
      message={
        <>
          {t('crashDetailPage.callstack.pdbFileNotFound.description')}
          {guide && <OutsideLink to={guide}>How to upload PDB</OutsideLink>}
        </>
      }
    />
  )
}
