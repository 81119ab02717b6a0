/** The hub's own releases. Nothing newer is offered until somebody asks for it with `offerUpdate`. */
import { createHash } from 'node:crypto'

import { buildSettings } from '../../shared/build-settings.ts'
import { concat, generated, given, readAll } from '../content/content.ts'
import { contentReply, reply } from '../http/reply.ts'
import { openly, service } from '../http/service.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

/** A script that does nothing, made as long as an installer so that its download can be watched. */
const installer = concat(given('#!/bin/sh\nexit 0\n'), generated('installer', 3 * 1024 * 1024))

const offers = perWorld(() => ({
  version: buildSettings.vars['APP_VERSION'] ?? '1.0.0',
  /** Such as `{ info, number }` of the release's build. */
  buildConfiguration: undefined as object | undefined,
}))

export function offerUpdate(world: World, version: string, buildConfiguration?: object): void {
  Object.assign(offers(world), { version, buildConfiguration })
}

const digestOfInstaller = (encoding: 'hex' | 'base64') =>
  createHash('sha512').update(readAll(installer)).digest(encoding)

export const hubUpdates = service('hub-updates', {
  'GET /updates/win32-x64/revamp/latest.json': openly(({ world }) => {
    const { version, buildConfiguration } = offers(world)
    return {
      version,
      fileName: `KelvoHub-${version}.exe`,
      arch: 'x64',
      platform: 'win32',
      checksum: { alg: 'sha512', hex: digestOfInstaller('hex') },
      ...(buildConfiguration && { buildConfiguration }),
    }
  }),
  'GET /updates/win32-x64/revamp/{fileName}': openly(({ headers }) => contentReply(installer, headers.range)),

  'GET /darwin-universal/latest-mac.yml': openly(({ world }) =>
    reply(200, macFeed(offers(world).version, world.time(1)), { 'content-type': 'text/yaml' }),
  ),
  'GET /darwin-universal/{fileName}': openly(({ headers }) => contentReply(installer, headers.range)),
})

function macFeed(version: string, releaseDate: string): string {
  const sha512 = digestOfInstaller('base64')
  const fileName = `KelvoHub-${version}-universal-mac.zip`
  return `version: ${version}
files:
  - url: ${fileName}
    sha512: ${sha512}
    size: ${installer.bytes}
path: ${fileName}
sha512: ${sha512}
releaseDate: '${releaseDate}'
`
}
