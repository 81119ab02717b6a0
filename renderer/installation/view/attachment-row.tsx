import { BuildAttachmentProxy } from '../../foundation/proxies/proxies.ts'
import { useBuildAttachment, useBuildUploadFile } from '../../page-shell/data/build-attachment.ts'
import { GameInstallationBuildDetailUploadFile } from '../card/attached-file.tsx'
import type { DestinationBuild, GameInfo } from '../records.ts'

/** Under the name of a single build. */
export function AttachmentRow({ gameInfo, build }: { gameInfo: GameInfo; build: DestinationBuild['build'] }) {
  const asked = {
    namespace: gameInfo.namespace,
    gameId: gameInfo.game.id,
    versionId: build.game_version_id,
    buildId: build.id,
  }
  const { attachment, isFetching, refetch } = useBuildAttachment(asked)
  const { uploading, upload, cancelUpload } = useBuildUploadFile(asked, refetch)
  return (
    <GameInstallationBuildDetailUploadFile
      filename={attachment?.filename ?? null}
      isUploading={uploading}
      isFetchingMetadata={isFetching && !attachment}
      onSelectFile={(file) => void upload(file)}
      onCancel={cancelUpload}
      onSave={() => {
        if (attachment) void BuildAttachmentProxy.download(attachment)
      }}
    />
  )
}
