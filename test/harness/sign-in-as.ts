import type { Hub } from '../../main/frame/hub.ts'
import { sessionManager } from '../../main/frame/session/session.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import type { Studio } from '../../studio/studio.ts'

/** Signs a member of the sample studio in, without the page on which a member would click. */
export async function signInAs(name: string, hub: Hub, studio: Studio): Promise<void> {
  const member = studio.world.members.find(({ displayName }) => displayName === name)
  if (!member) throw new Error(`Nobody in the sample studio is called ${name}`)
  await hub.use(sessionManager).setSession(SessionHelper.intoDestructured(studio.signIn(member))!)
}
