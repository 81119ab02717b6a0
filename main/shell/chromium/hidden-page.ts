import type { HiddenPage } from '../shell.ts'
import type { DevToolsPipe } from './pipe.ts'
import { openSession } from './session.ts'
import { attachToPage, loadAddress } from './targets.ts'

/** Opens an outside page without any binding, script or header rule of the hub. */
export async function openHiddenPage(pipe: DevToolsPipe, url: string): Promise<HiddenPage> {
  const browser = openSession(pipe)
  const { targetId } = await browser.send('Target.createTarget', { url: 'about:blank', hidden: true })
  const close = () => void browser.send('Target.closeTarget', { targetId }).catch(() => {})
  try {
    const session = await attachToPage(pipe, targetId)
    await loadAddress(pipe, session, url)
    return {
      close,
      async evaluate(script) {
        const { result, exceptionDetails } = await session.send('Runtime.evaluate', {
          expression: script,
          awaitPromise: true,
          returnByValue: true,
        })
        if (!exceptionDetails) return result.value
        throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
      },
    }
  } catch (error) {
    close()
    throw error
  }
}
