import { t } from '../../texts/texts.ts'
import type { Remains, UploadFailure } from './upload-records.ts'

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
    case 'BUILD_IS_FULL':
      return 'This build has got its files from somebody else meanwhile. Please try again with another build.'
    case 'BUILD_IS_COMING':
      return 'Somebody is uploading to this build just now. Please try again with another build.'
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

const REMAINS: Record<Remains, string> = {
  nothing: '',
  head: 'The track had no other build and keeps the unfinished one.',
  'empty build': 'The build that was made for it stays in its version, without files.',
  everything: 'What was made for it will be removed as soon as the studio can be reached.',
}

function tellOfBuild(failure: UploadFailure): string {
  if (failure.kind === 'HEAD_NOT_SET') {
    return failure.isBuildThere
      ? 'The build itself has been uploaded, and can be assigned to a track.'
      : 'The build itself is still being uploaded, and can be assigned to a track afterwards.'
  }
  return 'remains' in failure && failure.remains ? REMAINS[failure.remains] : ''
}

/** With all that the tool has said, for a dialog. */
export function explainUploadFailure(failure: UploadFailure): string {
  const log = failure.kind === 'UPLOAD_ERROR' ? failure.log : ''
  const text = log || describeKind(failure).replaceAll('<br/>', '\n')
  return [text, tellOfBuild(failure)].filter(Boolean).join('\n')
}

/** In one line. Empty when the member finds everything as it was, and wanted just that. */
export const describeUploadFailure = (failure: UploadFailure): string =>
  [describeKind(failure).replaceAll('<br/>', ' '), tellOfBuild(failure)].filter(Boolean).join(' ')
