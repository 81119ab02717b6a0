/**
 * Reaches the main process as screens do, through the page's proxies in the real page:
 *
 *   const proxies = await openProxies(hub.page)
 *   const bindings = proxies.operations<BridgeOperations<typeof StoreChannels>>('storeProxy.bridge')
 *   await bindings.getAll(null)
 */
import type { Page } from 'playwright-core'

import { PAGE_ORIGIN } from '../../main/shell/chromium/page-address.ts'
import type { MappedSubscriber, Subscriber } from '../../shared/bridge/client.ts'
import { makeHeard } from './page-client.ts'
import type { Heard } from './page-client.ts'

export interface ProxiesPage {
  /** The operations of the group that stands at that path of the page's proxies. */
  operations<Operations extends object>(path: string): Operations
  /** What a subscriber tells from now on, until the page is reloaded. */
  hear<Payload>(path: string): Promise<Heard<Payload>>
  watch<Payload>(path: string, id: string): Promise<Heard<Payload>>
  /** Reloads the page as the member does. */
  reload(): Promise<void>
}

/** What the tests' page puts into its window. */
interface PageGlobals {
  proxies: object
  tellTest(listener: number, payload: unknown): void
  find(path: string): unknown
}

function defineFind(): void {
  const page = globalThis as unknown as PageGlobals
  page.find = (path) =>
    path.split('.').reduce<unknown>((holder, key) => (holder as Record<string, unknown>)[key], page.proxies)
}

export async function openProxies(page: Page): Promise<ProxiesPage> {
  const listeners = new Map<number, (payload: unknown) => void>()
  let lastListener = 0
  await page.exposeFunction('tellTest', (listener: number, payload: unknown) =>
    listeners.get(listener)?.(payload),
  )
  await page.goto(`${PAGE_ORIGIN}/testing/proxies.html`)
  await page.evaluate(defineFind)

  const call = (path: string, argument: unknown): Promise<unknown> =>
    page.evaluate(
      ([name, value]) => {
        const { find } = globalThis as unknown as PageGlobals
        return (find(name) as (argument: unknown) => Promise<unknown>)(value)
      },
      [path, argument] as const,
    )

  async function follow<Payload>(path: string, id: string | null): Promise<Heard<Payload>> {
    const listener = ++lastListener
    const heard = makeHeard<Payload>(path, (hear) => {
      listeners.set(listener, hear as (payload: unknown) => void)
      return () => listeners.delete(listener)
    })
    await page.evaluate(
      ([name, resource, number]) => {
        const { find, tellTest } = globalThis as unknown as PageGlobals
        const tell = (payload: unknown) => tellTest(number, payload)
        if (resource === null) (find(name) as Subscriber<unknown>).events.subscribe('message', tell)
        else (find(name) as MappedSubscriber<unknown>).subscribe(resource, tell)
      },
      [path, id, listener] as const,
    )
    return heard
  }

  return {
    operations: <Operations extends object>(group: string) =>
      new Proxy({} as Operations, {
        get: (_, operation) => (argument: unknown) => call(`${group}.${String(operation)}`, argument),
      }),
    hear: (path) => follow(path, null),
    watch: follow,
    async reload() {
      await page.reload()
      await page.evaluate(defineFind)
    },
  }
}
