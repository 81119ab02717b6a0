import { t } from '../../texts/texts.ts'
import type { Remains, UploadFailure } from './upload-records.ts'

/** May contain "<br/>". Empty when the member has cancelled the upload. */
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
      return 'A colleague has already uploaded files to this build. Please choose another build.'
    case 'BUILD_IS_COMING':
      return 'Somebody is already uploading files to this build. Please choose another build.'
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
  head: 'The track had no other build, so it keeps the incomplete one.',
  'empty build': 'The new build stays in its version, without files.',
  everything: 'Everything that the upload has created will be removed as soon as the studio can be reached.',
}

function tellOfBuild(failure: UploadFailure): string {
  if (failure.kind === 'HEAD_NOT_SET') {
    return failure.isBuildThere
      ? 'The build itself has been uploaded, and can be assigned to a track.'
      : 'The build itself is still being uploaded, and can be assigned to a track afterwards.'
  }
  return 'remains' in failure && failure.remains ? REMAINS[failure.remains] : ''
}

/** The long form for a dialog, with the whole log of the tool. */
export function explainUploadFailure(failure: UploadFailure): string {
  const log = failure.kind === 'UPLOAD_ERROR' ? failure.log : ''
  const text = log || describeKind(failure).replaceAll('<br/>', '\n')
  return [text, tellOfBuild(failure)].filter(Boolean).join('\n')
}

/** The timestamp before each line of the tool for plain builds. */
const TIME = /^\[[^\]]*\] /

const linesOf = (failure: UploadFailure): string[] =>
  failure.kind === 'UPLOAD_ERROR' ? failure.log.split('\n').filter((line) => line.trim() !== '') : []

/** A longer reason would push "Show details" out of the notice. */
const LONGEST_REASON = 120

/** True if the log has more than `describeUploadFailure` shows. */
export function hasLongLog(failure: UploadFailure): boolean {
  const [line = '', ...others] = linesOf(failure)
  return others.length > 0 || line.length > LONGEST_REASON
}

/**
 * One line, with the last line of the tool's log, which gives the reason. Empty for a cancelled upload that has left
 * nothing.
 */
export function describeUploadFailure(failure: UploadFailure): string {
  const reason = linesOf(failure).at(-1)?.replace(TIME, '').trim()
  const cut = reason && reason.length > LONGEST_REASON ? `${reason.slice(0, LONGEST_REASON)}…` : reason
  const text = cut ? `The upload has failed: ${cut}` : describeKind(failure).replaceAll('<br/>', ' ')
  return [text, tellOfBuild(failure)].filter(Boolean).join(' ')
}
