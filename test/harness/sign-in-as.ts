import type { Hub } from '../../main/frame/hub.ts'
import { sessionManager } from '../../main/frame/session/session.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import type { Studio } from '../../studio/studio.ts'
import { memberNamed } from '../../studio/world/world.ts'

/** Signs in as a member of the sample studio, without the sign-in page. */
export async function signInAs(name: string, hub: Hub, studio: Studio): Promise<void> {
  const session = studio.signIn(memberNamed(studio.world, name))
  await hub.use(sessionManager).setSession(SessionHelper.intoDestructured(session)!)
}
