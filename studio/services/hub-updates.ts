/** The hub's own updates. By default the current version is the newest one; call `offerUpdate` to publish another. */
import { createHash } from 'node:crypto'

import { buildSettings } from '../../shared/build-settings.ts'
import { concat, generated, given, readAll } from '../content/content.ts'
import { contentReply, reply } from '../http/reply.ts'
import { openly, defineService } from '../http/service.ts'
import type { OpenCall } from '../http/service.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

/** A script that does nothing. It is as long as a real installer, so that the progress of its download is visible. */
const installer = concat(given('#!/bin/sh\nexit 0\n'), generated('installer', 3 * 1024 * 1024))

const offers = perWorld(() => ({
  version: buildSettings.vars['APP_VERSION'] ?? '1.0.0',
  platform: 'win32',
  /** For example the `{ info, number }` of the new build. */
  buildConfiguration: undefined as object | undefined,
}))

export function offerUpdate(world: World, version: string, buildConfiguration?: object): void {
  Object.assign(offers(world), { version, buildConfiguration })
}

/** A hub accepts only updates for its own system. */
export function offerUpdatesFor(world: World, platform: string): void {
  offers(world).platform = platform
}

const digestOfInstaller = (encoding: 'hex' | 'base64') =>
  createHash('sha512').update(readAll(installer)).digest(encoding)

export const hubUpdates = defineService('hub-updates', {
  'GET /updates/win32-x64/revamp/latest.json': openly(({ world }) => {
    const { version, platform, buildConfiguration } = offers(world)
    return {
      version,
      fileName: `KelvoHub-${version}.exe`,
      arch: 'x64',
      platform,
      checksum: { alg: 'sha512', hex: digestOfInstaller('hex') },
      ...(buildConfiguration && { buildConfiguration }),
    }
  }),
  // On macOS, a hub may also look for its feed under the same address as on Windows.
  'GET /updates/win32-x64/revamp/latest-mac.yml': openly(macFeed),
  'GET /updates/win32-x64/revamp/{fileName}': openly(sendInstaller),

  'GET /darwin-universal/latest-mac.yml': openly(macFeed),
  'GET /darwin-universal/{fileName}': openly(sendInstaller),
})

function sendInstaller({ headers }: OpenCall) {
  return contentReply(installer, headers.range)
}

/** Lists the disk image, which is for new members, and the archive, which is for updates. */
function macFeed({ world }: OpenCall) {
  const { version } = offers(world)
  const sha512 = digestOfInstaller('base64')
  const archive = `KelvoHub-${version}-universal-mac.zip`
  const files = [`KelvoHub-${version}-universal.dmg`, archive].map(
    (url) => `  - url: ${url}
    sha512: ${sha512}
    size: ${installer.bytes}`,
  )
  const feed = `version: ${version}
files:
${files.join('\n')}
path: ${archive}
sha512: ${sha512}
releaseDate: '${world.time(1)}'
`
  return reply(200, feed, { 'content-type': 'text/yaml' })
}
