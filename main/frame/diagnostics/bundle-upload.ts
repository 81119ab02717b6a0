/** Sends support bundles from disk, since they are too large to pass through the page. */
import { openAsBlob } from 'node:fs'
import { rm, rmdir } from 'node:fs/promises'
import path from 'node:path'

import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { SupportBundleChannels } from '../../../shared/frame/support-bundles.ts'
import { loggableFailure, NeverSentError } from '../../../shared/request/failures.ts'
import type { FetchErrors } from '../../../shared/request/failures.ts'
import { fetchGuardNonJSONImpl } from '../../../shared/request/guards.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { resolveUnlinked } from '../../files/inside.ts'

interface BundleUploadOptions {
  logDir: string
  fetch: typeof globalThis.fetch
}

export function makeBundleUploadMainIpc(bridge: MainBridge, { logDir, fetch }: BundleUploadOptions): void {
  async function findBundle(file: string): Promise<string> {
    const bundle = await resolveUnlinked(logDir, file)
    if (!bundle) throw new NeverSentError('Only files of the log folder are sent to support')
    return bundle
  }

  /** Removes the signed address from the failure, since the page would write it into a log. */
  async function send(file: string, url: string): Promise<Result<FetchErrors, null>> {
    const sent = await fetchGuardNonJSONImpl(async () => {
      const protocol = URL.parse(url)?.protocol
      if (protocol !== 'https:' && protocol !== 'http:')
        throw new NeverSentError('There is no upload address')
      return fetch(url, { method: 'PUT', body: await openAsBlob(await findBundle(file)) })
    })
    return isLeft(sent) ? left(loggableFailure(sent.left) as FetchErrors) : right(null)
  }

  bridge.bindEndpoints(SupportBundleChannels, {
    async upload({ file, uploadUrls }) {
      const sent = await Promise.all(uploadUrls.map((url) => send(file, url)))
      return sent.find(isLeft) ?? right(null)
    },
    async remove(file) {
      const bundle = await findBundle(file)
      await rm(bundle, { force: true })
      // Each bundle has its own folder. A folder that holds more, such as the log folder, is not removed.
      await rmdir(path.dirname(bundle)).catch(() => {})
      return null
    },
  })
}
