import { useQuery } from '@tanstack/react-query'

import { isLeft } from '../../../shared/core/result.ts'
import { checkAvailableDiskSpace } from '../../foundation/helpers/helpers.ts'
import { useDiagnostic } from '../data/diagnostics.ts'

type BuildToPlace = Omit<Parameters<typeof checkAvailableDiskSpace>[0], 'sendDiagnostic'>

/** Checks whether the drives have enough room for the build, once the folder is known. */
export function useAvailableDisk(build: BuildToPlace) {
  const { sendDiagnostic } = useDiagnostic()
  return useQuery({
    queryKey: ['availableDiskSpace', build],
    async queryFn() {
      const drives = await checkAvailableDiskSpace({ ...build, sendDiagnostic })
      if (isLeft(drives)) throw new Error(drives.left)
      return drives.right
    },
    enabled: build.installationDir !== '' && build.buildId !== '',
    // Otherwise the result for another folder would be shown until the new one is there.
    placeholderData: undefined,
  })
}
