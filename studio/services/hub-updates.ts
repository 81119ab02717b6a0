/** The hub's own releases. Nothing newer is offered until somebody asks for it with `offerUpdate`. */
import { createHash } from 'node:crypto'

import { buildSettings } from '../../shared/build-settings.ts'
import { concat, generated, given, readAll } from '../content/content.ts'
import { contentReply, reply } from '../http/reply.ts'
import { openly, defineService } from '../http/service.ts'
import type { OpenCall } from '../http/service.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

/** A script that does nothing, made as long as an installer so that its download can be watched. */
const installer = concat(given('#!/bin/sh\nexit 0\n'), generated('installer', 3 * 1024 * 1024))

const offers = perWorld(() => ({
  version: buildSettings.vars['APP_VERSION'] ?? '1.0.0',
  platform: 'win32',
  /** Such as `{ info, number }` of the release's build. */
  buildConfiguration: undefined as object | undefined,
}))

export function offerUpdate(world: World, version: string, buildConfiguration?: object): void {
  Object.assign(offers(world), { version, buildConfiguration })
}

/** A hub takes updates for its own system only. */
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
  // A hub on macOS looks for its feed where it was told to find updates, too.
  'GET /updates/win32-x64/revamp/latest-mac.yml': openly(macFeed),
  'GET /updates/win32-x64/revamp/{fileName}': openly(sendInstaller),

  'GET /darwin-universal/latest-mac.yml': openly(macFeed),
  'GET /darwin-universal/{fileName}': openly(sendInstaller),
})

function sendInstaller({ headers }: OpenCall) {
  return contentReply(installer, headers.range)
}

/** Lists the disk image for new members first, and then the archive that an update installs. */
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
