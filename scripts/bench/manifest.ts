/** Manifests of large builds, as the page and the downloader receive them. */
import { BuildInfoManifestCodec } from '../../shared/api/build-info/records.ts'
import { decode } from '../../shared/core/codec.ts'
import { isLeft } from '../../shared/core/result.ts'
import type { Figure } from '../bench.ts'

const FILES = 100_000
const AT_MOST_MS = 300

const zsyncFile = {
  zsyncVersion: '0.6.2',
  uuid: 'control',
  filename: 'Data.pak',
  blockSize: 2048,
  length: 5,
  seqMatches: 1,
  weaksumLength: 4,
  strongsumLength: 16,
  url: 'file',
  fileChecksum: 'ab',
  checksum: 'cd',
}
const blocks = [{ uuid: 'block', offset: 0, checksum: 'ef', urls: null }]

const manifestOf = (buildInfoVersion: string, entry: object) => ({
  buildId: 'info-1',
  appId: 'comet',
  baseUrls: ['https://store.example/a/'],
  displayVersion: '7',
  buildInfoVersion,
  files: Array.from({ length: FILES }, (_, at) => ({
    path: `Content/Data${at}.pak`,
    uuid: `file-${at}`,
    filesize: at,
    checksum: 'ab',
    ...structuredClone(entry),
  })),
})

const decodeManifest = (version: string, entry: object) => (): Figure => {
  const manifest = manifestOf(version, entry)
  const startedMs = performance.now()
  const decoded = decode(BuildInfoManifestCodec, manifest)
  const value = performance.now() - startedMs
  if (isLeft(decoded)) throw new Error('The manifest was refused')
  if ((decoded.right as unknown) !== manifest) throw new Error('The manifest was copied')
  const what = `manifest of version ${version} with ${FILES.toLocaleString('en')} files decoded`
  return { what, value, unit: 'ms', atMost: AT_MOST_MS }
}

export default [decodeManifest('2', { zsyncFile }), decodeManifest('1', { blocks })]
