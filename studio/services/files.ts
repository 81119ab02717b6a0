/** The stored files of games and add-ons, and the debug symbols of builds. */
import { existing, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { buildOf, gameOf } from './named-rows.ts'

/**
 * Turns requests for stored files into addresses from which they can be read. Each name is built
 * from a prefix and an id or type, and storage is asked for it before an address is given out. A
 * missing game or add-on file is an error, while missing symbols give an empty list.
 */
const build = '/symbol/v2/namespaces/{namespace}/games/{gameId}/versions/{versionId}/builds/{buildId}'

/** A game's files are stored under `games/ID/`, an add-on's under `addons/TYPE/`, symbols under `symbols/ID/`. */
export const files = defineService('files', {
  'GET /files/namespaces/{namespace}/games/{gameId}/files/{filePath}': (call) => {
    const { filePath } = call.path
    // Resolving the game first ties the file to a game that exists in the namespace.
    return { filepath: filePath, url: addressOf(call, `games/${gameOf(call).id}/${filePath}`) }
  },
  'GET /files/namespaces/{namespace}/addon/{addonType}/files/{filePath}': (call) => {
    const { addonType, filePath } = call.path
    return { download_url: addressOf(call, `addons/${addonType}/${filePath}`) }
  },
  [`GET ${build}/downloadurl`]: (call) => ({ URLs: symbols(call, 'symbols.zip') }),
  [`GET ${build}/breakpad/download`]: (call) => ({ URLs: symbols(call, 'breakpad.zip') }),
})

function addressOf({ studio: { storage } }: Call, name: string): string {
  existing(storage.get(name), 'file')
  return storage.readAddress(name)
}

function symbols(call: Call<'namespace' | 'gameId' | 'versionId' | 'buildId'>, fileName: string): string[] {
  const name = `symbols/${buildOf(call).id}/${fileName}`
  const { storage } = call.studio
  // A build without stored symbols is a normal case, so the caller gets an empty list here and not
  // an error.
  return storage.get(name) ? [storage.readAddress(name)] : []
}
