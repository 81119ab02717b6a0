import { useQuery } from '@tanstack/react-query'

import { isLeft } from '../../../shared/core/result.ts'
import { checkAvailableDiskSpace } from '../../foundation/helpers/helpers.ts'
import { useDiagnostic } from '../data/diagnostics.ts'

type BuildToPlace = Omit<Parameters<typeof checkAvailableDiskSpace>[0], 'sendDiagnostic'>

/** Whether the drives have room for the build, as soon as the folder is known. */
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
    // Another folder's room would be taken for this one's.
    placeholderData: undefined,
  })
}
