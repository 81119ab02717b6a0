import { onTestFinished } from 'vitest'

import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { startStudio } from '../../../studio/studio.ts'
import type { TestHub } from '../../../test/harness/hub.ts'

/** Returns a function that signs in a member of the sample studio, in place of the one before. */
export async function startMembers({ page }: TestHub) {
  const studio = await startStudio()
  onTestFinished(() => studio.stop())
  return (name: string) => {
    const session = studio.signIn(studio.world.member(name))
    return page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(session)!)
  }
}
