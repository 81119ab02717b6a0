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

const tellOfHead = (failure: UploadFailure): string =>
  'leavesHead' in failure && failure.leavesHead
    ? 'The track had no other build and keeps the unfinished one.'
    : ''

/** With all that the tool has said, for a dialog. */
export function explainUploadFailure(failure: UploadFailure): string {
  const log = failure.kind === 'UPLOAD_ERROR' ? failure.log : ''
  const text = log || describeKind(failure).replaceAll('<br/>', '\n')
  return [text, tellOfHead(failure)].filter(Boolean).join('\n')
}

/** In one line. Empty when the member finds everything as it was, and wanted just that. */
export const describeUploadFailure = (failure: UploadFailure): string =>
  [describeKind(failure).replaceAll('<br/>', ' '), tellOfHead(failure)].filter(Boolean).join(' ')
