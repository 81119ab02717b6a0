/** Deletes a build for the whole studio. */
import { isRight } from '../../../shared/core/result.ts'
import { extractServiceErrorCode } from '../../../shared/request/backend-error.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { DeleteBuildDialog, DeleteBuildErrorDialog } from '../dialogs/delete-build-dialogs.tsx'
import type { CardJob } from './card-jobs.ts'

export const deleteBuild: CardJob = {
  async run({ known: { installation }, engine, ask, notify, refreshBuilds }) {
    const { destination, gameInfo } = installation
    if (!destination?.build.game_version_id) return notify.warn('Unable to delete')
    const isSure = await ask<true>((question) => <DeleteBuildDialog {...question} />)
    if (!isSure) return

    const deleted = await engine.studio.deleteBuild(gameInfo.game.id, destination)
    if (isRight(deleted)) {
      const { id: buildId, game_version_id: versionId } = destination.build
      const build = { gameId: gameInfo.game.id, versionId, buildId }
      const message = { info: 'Successfully deleted game build', ...build }
      fileLogger({ scope: '[handleDeleteBuild] / InstallationView', message })
      notify.success('Successfully deleted!')
      return refreshBuilds()
    }
    if (deleted.left.load.sign === 'ChangedMeanwhileError') notify.failure(deleted.left)
    else {
      const code = extractServiceErrorCode(deleted.left)
      await ask(({ close }) => <DeleteBuildErrorDialog code={code} onClose={close} />)
    }
    // A colleague may have changed or deleted the build.
    refreshBuilds()
  },
}
