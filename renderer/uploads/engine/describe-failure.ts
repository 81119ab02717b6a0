import { t } from '../../texts/texts.ts'
import type { UploadFailure } from './upload-records.ts'

/** May hold a "<br/>". Empty for what the member has wanted. */
function describeKind(failure: UploadFailure): string {
  switch (failure.kind) {
    case 'CREATE_GAME_VERSION_FAILED':
      return (
        failure.errorMessage.trim() || t('AppComponent.overview.uploadStateModal.createGameVersionFailed')
      )
    case 'CREATE_BUILD_FAILED':
      return t('AppComponent.overview.uploadStateModal.createBuildFailed')
    case 'CREATE_BUILD_METADATA_FAILED':
      return t('AppComponent.overview.uploadStateModal.createBuildMetadataFailed')
    case 'UPLOAD_NOT_STARTED':
      return t('AppComponent.overview.uploadStateModal.initiateUploadFailed')
    case 'HEAD_NOT_SET':
      return t('AppComponent.overview.uploadStateModal.channelInfoUpdateFailed')
    case 'UPLOAD_ERROR':
      return t('AppComponent.overview.uploadStateModal.uploadFailed')
    case 'BUILD_NOT_READY':
      return t('AppComponent.overview.uploadStateModal.buildInfoNotAvailable')
    case 'CANCELLED':
      return ''
  }
}

/** In one line. Empty when the member finds everything as it was, and wanted just that. */
export function describeUploadFailure(failure: UploadFailure): string {
  const leavesHead = 'leavesHead' in failure && failure.leavesHead
  const rest = leavesHead ? 'The track had no other build and keeps the unfinished one.' : ''
  return [describeKind(failure).replaceAll('<br/>', ' '), rest].filter(Boolean).join(' ')
}
