import { useWasSeen } from '../../foundation/hooks/hooks.ts'
import { buildAttachmentProxy } from '../../foundation/proxies/proxies.ts'
import { useBuildAttachment, useBuildUploadFile } from '../../page-shell/data/build-attachment.ts'
import { GameInstallationBuildDetailUploadFile } from '../card/attached-file.tsx'
import type { DestinationBuild, GameInfo } from '../card-builds.ts'

/**
 * Shown below the name of a single build. The file is only read once the card has been in sight, since a page may have
 * hundreds.
 */
export function AttachmentRow({ gameInfo, build }: { gameInfo: GameInfo; build: DestinationBuild['build'] }) {
  const asked = {
    namespace: gameInfo.namespace,
    gameId: gameInfo.game.id,
    versionId: build.game_version_id,
    buildId: build.id,
  }
  const [row, wasSeen] = useWasSeen()
  const { attachment, isFetching } = useBuildAttachment(asked, { enabled: wasSeen })
  const { uploading, upload, cancelUpload } = useBuildUploadFile(asked)
  return (
    <GameInstallationBuildDetailUploadFile
      ref={row}
      filename={attachment?.filename ?? null}
      isUploading={uploading}
      isFetchingMetadata={isFetching && !attachment}
      onSelectFile={(file) => void upload(file)}
      onCancel={cancelUpload}
      onSave={() => {
        if (attachment) void buildAttachmentProxy.download(attachment)
      }}
    />
  )
}
