/** The values of the upload form, and the upload request that they become. */
import type { GameVersion } from '../../../shared/api/versions/records.ts'
import type { ChannelDirective, EmptyBuild, UploadInput, UploadKind } from '../engine/upload-records.ts'
import { choosePlatform } from '../engine/platform-hints.ts'
import type { PlatformPair } from '../engine/platform-hints.ts'

interface Option {
  value: string
  label: string
}

export interface EmptyBuildOption extends Option {
  build: EmptyBuild & { platform_id: number }
}

export interface UploadVersionOption extends Option {
  /** The builds of this version that have no files yet. */
  builds: readonly EmptyBuildOption[]
}

export interface UploadForm {
  pair: PlatformPair | null
  kind: UploadKind
  trackName: string
  usesVersion: boolean
  versionName: string
  version: UploadVersionOption | null
  usesBuild: boolean
  buildName: string
  build: EmptyBuildOption | null
  isEncrypted: boolean
  encryptionKey: string
}

export const startForm = (pair: PlatformPair | null, kind: UploadKind): UploadForm => ({
  pair,
  kind,
  trackName: '',
  usesVersion: false,
  versionName: '',
  version: null,
  usesBuild: false,
  buildName: '',
  build: null,
  isEncrypted: false,
  encryptionKey: '',
})

export const entryPointOf = ({ pair }: Pick<UploadForm, 'pair'>): string => pair?.hint.filePaths[0] ?? ''

/** A build belongs to one version and platform, so changing either clears the chosen build. */
export const changeForm = {
  pair: (pair: PlatformPair | null): Partial<UploadForm> => ({ pair, build: null }),
  usesVersion: (usesVersion: boolean): Partial<UploadForm> => ({
    usesVersion,
    usesBuild: false,
    build: null,
  }),
  version: (version: UploadVersionOption | null): Partial<UploadForm> => ({ version, build: null }),
  usesBuild: (usesBuild: boolean): Partial<UploadForm> => ({ usesBuild, build: null }),
}

/** The executables in the folder may have changed since. */
export function resumeForm(form: UploadForm, pairs: readonly PlatformPair[]): UploadForm {
  const pair = pairs.find(({ platform }) => platform.id === form.pair?.platform.id)
  return { ...form, ...(pair ? { pair } : changeForm.pair(choosePlatform(pairs))) }
}

/** New versions and builds need no name. */
export const isComplete = (form: UploadForm): boolean =>
  form.pair !== null &&
  (!form.usesVersion || form.version !== null) &&
  (!form.usesBuild || form.build !== null) &&
  (!form.isEncrypted || form.encryptionKey !== '')

export type UploadChoice = Omit<UploadInput, 'namespace' | 'gameId' | 'gameArchivePath'>

export function readChoice(form: UploadForm, channelDirective: ChannelDirective): UploadChoice | null {
  const { pair, usesVersion, version, usesBuild, build } = form
  if (!pair) return null
  return {
    channelDirective,
    platform: pair.platform,
    uploadBackendType: form.kind,
    entryPointPath: entryPointOf(form),
    versionString: form.versionName,
    buildNameString: form.buildName,
    versionId: usesVersion && !usesBuild ? version?.value : undefined,
    existingBuild: usesBuild ? build?.build : undefined,
    encryptionKey: form.isEncrypted ? form.encryptionKey : undefined,
  }
}

interface Statuses {
  buildInfoStatusMap: ReadonlyMap<string, string>
  smartBuildStatusMap: ReadonlyMap<string, number>
}

/** The numbers are states of smart builds: 1 is uploaded, 3 is uploading. */
const TAKEN: readonly unknown[] = ['AVAILABLE', 'UPLOADING', 1, 3]

/** Returns the builds that have no files and that nobody is uploading. Empty until the statuses have loaded. */
export function findEmptyBuilds(
  { builds }: Pick<GameVersion, 'builds'>,
  statuses: Statuses | null,
): EmptyBuildOption[] {
  if (!statuses) return []
  const { buildInfoStatusMap: plain, smartBuildStatusMap: smart } = statuses
  const isFree = ({ id }: { id: string }) => !TAKEN.includes(plain.get(id)) && !TAKEN.includes(smart.get(id))
  return (builds ?? [])
    .filter(isFree)
    .map((build) => ({ value: build.id, label: build.build_name || build.id, build }))
}
