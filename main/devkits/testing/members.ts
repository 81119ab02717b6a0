import { onTestFinished } from 'vitest'

import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { startStudio } from '../../../studio/studio.ts'
import type { TestHub } from '../../../test/harness/hub.ts'

/** Gives what signs in one member of the sample studio after another. */
export async function startMembers({ page }: TestHub) {
  const studio = await startStudio()
  onTestFinished(() => studio.stop())
  return (name: string) => {
    const session = studio.signIn(studio.world.member(name))
    return page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(session)!)
  }
}
