/** The data of an installed build that a playtest launch needs. */
import { fetchSmartBuildManifestWithoutFiles } from '../../shared/api/smart-builds/operations.ts'
import { isLeft, left, mapRight, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { FetchErrorDecode } from '../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../shared/request/failures.ts'
import { fetchState, retried } from '../foundation/backend/backend.ts'
import type { OfNamespace } from '../foundation/backend/backend.ts'
import {
  fetchManifestWithLocalAsPriority,
  folderOf,
} from '../installation-orchestration/installation-orchestration.ts'
import type { BuildBinding } from '../installation-orchestration/installation-orchestration.ts'

export interface LaunchProfile {
  /** The build's folder. */
  folder: string
  /** The path of the game's program, relative to the folder. */
  defaultEntryPoint: string
}

interface Question extends OfNamespace {
  binding: BuildBinding
}

const fetchSmartManifest = retried(fetchSmartBuildManifestWithoutFiles)

async function findEntryPoint(question: Question): Promise<Result<ExtendedFetchErrors, string | undefined>> {
  const { apiAsyncParam, namespace, binding } = question
  const { gameId, buildId, base } = binding.criteria
  if (base.type === 'smartbuild') {
    const fetched = await fetchSmartManifest({ apiAsyncParam, namespace, gameId, buildId })
    return mapRight(fetched, (manifest) => manifest.default_launch_process.entry_point)
  }
  const found = await fetchManifestWithLocalAsPriority(binding, { apiAsyncParam, namespace })
  return mapRight(found, (manifest) => manifest.defaultLaunchProfile?.defaultEntryPoint)
}

async function findLaunchProfile(question: Question): Promise<Result<ExtendedFetchErrors, LaunchProfile>> {
  const found = await findEntryPoint(question)
  if (isLeft(found)) return found
  if (!found.right) return left(FetchErrorDecode.make({ detail: 'The build has no launch profile' }))
  return right({ folder: await folderOf(question.binding.controlId), defaultEntryPoint: found.right })
}

export const useLaunchProfile = fetchState(findLaunchProfile)

export function describeProfileFailure({ load }: ExtendedFetchErrors): string {
  switch (load.sign) {
    case 'FetchErrorNetwork':
      return 'Unable to connect to server'
    case 'FetchErrorDecode':
      return 'Server returned an invalid data'
    case 'MissingSessionError':
      return 'Missing session'
    case 'ChangedMeanwhileError':
      return load.data.detail ?? 'Changed meanwhile'
    case 'FetchErrorWithResponse': {
      const { code, detail = '' } = load.data
      if (code >= 500 && code <= 599) return `Server is having a trouble: ${detail}`
      if (code >= 400 && code <= 499) return `Client error: ${code} ${detail}`
      return 'Unknown error'
    }
  }
}
