import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { CopyIcon } from '../../icons/core/core-icons.ts'
import { SelectOptionBuildStatus } from '../../page-shell/data/build-options.ts'
import {
  Button,
  Property,
  PropertyList,
  Select,
  SelectionStyles,
  ThreeDotsLoading,
  useCopy,
} from '../../widgets/screen/screen.ts'
import { AttachedFile } from './attached-file.tsx'
import type { ManagedBuild } from './managed-build.ts'
import styles from './manage.module.css'

interface BuildStatusBlockProps {
  namespace: string
  gameId: string
  managed: ManagedBuild
  isChanging: boolean
  onChangeStatus(status: string): void
}

export function BuildStatusBlock({ managed, namespace, gameId, ...status }: BuildStatusBlockProps) {
  const { build, files } = managed
  const { id: buildId, game_version_id: versionId } = build
  return (
    <PropertyList look="ruled">
      <Property name="Build ID">
        <BuildId id={buildId} />
      </Property>
      {!isSmartBuild(build) && (
        <Property name="Build Status">
          <BuildStatus managed={managed} {...status} />
        </Property>
      )}
      {files.phase === 'ready' && <AttachedFile build={{ namespace, gameId, versionId, buildId }} />}
    </PropertyList>
  )
}

function BuildId({ id }: { id: string }) {
  const notify = useNotify()
  const { copy } = useCopy(id, { onCopied: () => notify.success('Copied') })
  return (
    <>
      <code className={styles.id}>{id}</code>
      <Button
        buttonVariant="secondary"
        buttonSize="small"
        className={styles.atEnd}
        icon={<CopyIcon size={14} isUseDefaultColor={false} />}
        onClick={copy}
      >
        Copy
      </Button>
    </>
  )
}

type BuildStatusProps = Pick<BuildStatusBlockProps, 'managed' | 'isChanging' | 'onChangeStatus'>

/** Testers can only rate a build that they can install, so the choice shows once its files are uploaded. */
function BuildStatus({ managed: { build, status }, isChanging, onChangeStatus }: BuildStatusProps) {
  switch (status) {
    case 'AVAILABLE':
      return (
        <Select
          name="Build Status"
          className={styles.statuses}
          selectionClassName={SelectionStyles.bordered}
          options={SelectOptionBuildStatus}
          value={build.build_status || build.is_stable}
          loading={isChanging}
          onChange={onChangeStatus}
        />
      )
    case 'UPLOADING':
      return (
        <>
          Uploading game. Please wait ... <ThreeDotsLoading loadingSize="sm" />
        </>
      )
    case 'UPLOAD_INCOMPLETE':
      return 'Upload failed'
    default:
      return 'No uploaded build yet in this platform'
  }
}
