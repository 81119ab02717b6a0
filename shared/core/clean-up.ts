type CleanUp = () => unknown

/** Collects clean-ups and runs them in order. A second `clean` runs them all again. */
export function makeCleanUpTool() {
  const callbacks: CleanUp[] = []
  return {
    add: (callback: CleanUp) => void callbacks.push(callback),
    addBulk: (more: readonly CleanUp[]) => void callbacks.push(...more),
    clean: () => callbacks.map((callback) => callback()),
  }
}

/** Cleans up after work that succeeded; work that fails keeps what it registered. */
export async function withCleanUpAsync<T>(
  work: (register: (callback: CleanUp) => void) => Promise<T>,
): Promise<T> {
  const cleanUp = makeCleanUpTool()
  const value = await work(cleanUp.add)
  await Promise.all(cleanUp.clean())
  return value
}

/** Stands for a service that must be provided: reading anything of it fails and names the service. */
export function createCrashableProviderProxy<T extends object>(name: string): T {
  const message = `CrashableProviderProxyError: Default ${name} is unusable, please provide a ${name}`
  return new Proxy({} as T, {
    get() {
      throw new Error(message)
    },
  })
}
