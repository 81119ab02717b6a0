type CleanUp = () => unknown

/**
 * Collects clean-up functions. `clean` runs them in order but doesn't remove them, so a second call runs them again.
 */
export function makeCleanUpTool() {
  const callbacks: CleanUp[] = []
  return {
    add: (callback: CleanUp) => void callbacks.push(callback),
    addBulk: (more: readonly CleanUp[]) => void callbacks.push(...more),
    clean: () => callbacks.map((callback) => callback()),
  }
}

/** Runs the registered clean-ups after the work succeeded. If the work throws, they don't run. */
export async function withCleanUpAsync<T>(
  work: (register: (callback: CleanUp) => void) => Promise<T>,
): Promise<T> {
  const cleanUp = makeCleanUpTool()
  const value = await work(cleanUp.add)
  await Promise.all(cleanUp.clean())
  return value
}

/**
 * A placeholder for a service that has not been provided. Reading any property throws an error that names the service.
 */
export function createCrashableProviderProxy<T extends object>(name: string): T {
  const message = `CrashableProviderProxyError: Default ${name} is unusable, please provide a ${name}`
  return new Proxy({} as T, {
    get() {
      throw new Error(message)
    },
  })
}
