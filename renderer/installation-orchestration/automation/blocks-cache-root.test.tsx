/*
 * Runs a loopback server that answers like a blocks cache, stores its address and opens a page
 * inside `LocalBlocksCacheRoot`, to see which addresses the downloader is given.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import { LOCAL_BLOCKS_CACHE_SIGNATURE } from '../../../shared/api/local-blocks-cache/local-blocks-cache.ts'
import { startLoopbackServer } from '../../../test/loopback-server.ts'
import { stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { LocalBlocksCacheRoot } from './blocks-cache-root.ts'

test('the downloader first gets no cache, and then the stored one once that server has answered', async () => {
  const near = await startLoopbackServer(() => ({ body: LOCAL_BLOCKS_CACHE_SIGNATURE }))
  onTestFinished(() => near.close())
  const { studio, open } = await startScreenTest()
  const data = JSON.stringify({ address: near.url })
  await stateManagerRendererProxy.savePersistentNamedStateAsync({ key: ['local-blocks-cache-config'], data })
  // Must be in place before the page opens, because the root sends its empty list as soon as it is
  // mounted.
  const invoke = vi.spyOn(window.hubShell!, 'invoke')
  // `flatMap` removes one level of lists, so without the extra brackets an empty list of addresses
  // would vanish.
  const used = () =>
    invoke.mock.calls.flatMap(([name, value]) => (name.endsWith('setLocalBlocksCache') ? [value] : []))

  const ada = studio.world.member('Ada Brandt', 'admin')
  await open(<p>Anything</p>, { as: ada, providers: [LocalBlocksCacheRoot] })
  await vi.waitFor(() => expect(used()).toEqual([[], [near.url]]), 60_000)
})
