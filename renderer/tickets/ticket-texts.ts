/** The texts of tickets, in the tracker's markup. */
import { generatePath } from 'react-router'

import type { CrashEvent } from '../../shared/api/crash-events/records.ts'
import { buildSettings } from '../../shared/build-settings.ts'
import { sliceUUID } from '../../shared/text/strings.ts'
import { combineURLPaths } from '../../shared/text/urls.ts'
import { consolePath } from '../foundation/vocabulary/web-console-routes.ts'
import { t } from '../texts/texts.ts'

const LONGEST_SUMMARY = 255
const CUT = '...'

const words = {
  versionName: () => t('jiraTicketModal.description.versionName'),
  buildName: () => t('jiraTicketModal.description.buildName'),
}

/** Turns an exception's message into a summary: a single line, within the tracker's limit. */
export function makeSummary(message: string): string {
  const line = message.replaceAll(/[\r\n]/g, '').trim()
  return line.length < LONGEST_SUMMARY ? line : line.slice(0, LONGEST_SUMMARY - CUT.length) + CUT
}

interface BuildPlace {
  baseUrl: string
  gameId: string
  versionId: string
  versionName: string
  buildId: string
  buildName: string
}

/** Two lines with links to the crashes of the version and of the build. */
function linkBuild({ baseUrl, versionName, buildName, ...ids }: BuildPlace): string {
  const version = combineURLPaths(baseUrl, generatePath(consolePath.crashesOfVersion, ids))
  const build = combineURLPaths(baseUrl, generatePath(consolePath.crashesOfBuild, ids))
  return [
    `${words.versionName()} [${versionName}|${version}]`,
    `${words.buildName()} [${buildName || sliceUUID(ids.buildId, 1)}|${build}]`,
    '',
  ].join('\n')
}

interface CrashPlace {
  baseUrl: string
  gameId: string
  /** The message of the crash's issue. */
  message: string
  event: CrashEvent
}

export function describeCrash({ baseUrl, gameId, message, event }: CrashPlace): string {
  const build = linkBuild({
    baseUrl,
    gameId,
    versionId: event.game_version_id,
    versionName: event.game_version_name,
    buildId: event.build_id,
    buildName: event.build_name,
  })
  const crashName = t('jiraTicketModal.description.crashName')
  const frames = event.callstacks.map(
    (frame) => `${frame.function}  ${frame.location}  :${frame.line_number}\n`,
  )
  return [
    build,
    `${crashName} *${message.replaceAll(/[\r\n]/g, '')}*`,
    '',
    t('jiraTicketModal.description.callStack'),
    '{code:title=|borderStyle=solid}',
    `${frames.join('')}{code}`,
    '',
  ].join('\n')
}

/** The short text that the dialog shows in place of the full description. */
export const previewCrash = ({ game_version_name: version, game_version: build }: CrashEvent): string =>
  [
    `${words.versionName()} ${version}`,
    `${words.buildName()} ${build}`,
    '',
    t('jiraTicketModal.description.fullStack'),
  ].join('\n')

export function describeFeedback({ description, ...place }: BuildPlace & { description: string }): string {
  const heading = t('jiraTicketModal.description.issue')
  return `${linkBuild(place)}\nh4.${heading}\n${description}`
}

/** The link from a ticket back to the web console. */
export const makeWebLink = (webLinkTitle: string, webLinkUrl: string) => ({
  webLinkIcon: buildSettings.jira.ticketIcon,
  webLinkTitle,
  webLinkUrl,
})
