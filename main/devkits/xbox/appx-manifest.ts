/** Reads the manifest in a build folder to find out which app it contains. */
import { readdir, readFile, lstat } from 'node:fs/promises'
import path from 'node:path'

import type { Element } from '@xmldom/xmldom'

import { tryCatchAsync } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { toFailure } from '../tools/failure.ts'
import type { Failure } from '../tools/failure.ts'

export interface XBAppManifestApplication {
  identityName: string
  identityVersion: string
  applicationId: string
}

const childOf = (parent: Element | undefined, name: string): Element | undefined =>
  Array.from(parent?.childNodes ?? []).find((child): child is Element => child.nodeName === name)

/** Null for another kind of file. Throws if the text is not XML. */
async function parseXml(text: string): Promise<XBAppManifestApplication | null> {
  // Loaded only when needed, since the parser is large and only Xbox builds use it.
  const { DOMParser, onErrorStopParsing } = await import('@xmldom/xmldom')
  const parser = new DOMParser({ onError: onErrorStopParsing })
  // The vendor's editor begins its files with a byte order mark.
  const root = parser.parseFromString(text.replace(/^\uFEFF/, ''), 'text/xml').documentElement
  if (root?.nodeName !== 'Package') return null
  const identity = childOf(root, 'Identity')
  const identityName = identity?.getAttribute('Name')
  const identityVersion = identity?.getAttribute('Version')
  const applicationId = childOf(childOf(root, 'Applications'), 'Application')?.getAttribute('Id')
  return identityName && identityVersion && applicationId
    ? { identityName, identityVersion, applicationId }
    : null
}

/** Larger files are no manifests. Games also store their texts as XML, and parsing 20 MB takes seconds. */
const LARGEST_MANIFEST_BYTES = 2 ** 20

/** Files with "manifest" in their path come first. */
async function listXmlFiles(folder: string): Promise<string[]> {
  const names = (await readdir(folder)).filter((name) => path.extname(name).toLowerCase() === '.xml')
  const files: string[] = []
  for (const file of names.map((name) => path.resolve(folder, name))) {
    const facts = await lstat(file)
    if (facts.isFile() && facts.size <= LARGEST_MANIFEST_BYTES) files.push(file)
  }
  const isLikely = (file: string) => file.includes('manifest')
  return [...files.filter(isLikely), ...files.filter((file) => !isLikely(file))]
}

async function findManifest(folder: string): Promise<XBAppManifestApplication | null> {
  for (const file of await listXmlFiles(folder)) {
    const manifest = await parseXml(await readFile(file, 'utf8'))
    if (manifest) return manifest
  }
  return null
}

/** Null if the folder contains none. A damaged file ends the search. */
export const findManifestInAppDir = (
  folder: string,
): Promise<Result<Failure, XBAppManifestApplication | null>> =>
  tryCatchAsync(() => findManifest(folder), toFailure)
