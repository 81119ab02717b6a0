import { afterEach, expect, test } from 'vitest'

import { DesktopNotificationChannels } from '../../../shared/frame/desktop-notifications.ts'
import type { NotificationRequest } from '../../../shared/frame/desktop-notifications.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import { uiWrapper } from '../window/window.ts'

let hub: TestHub
afterEach(() => hub.stop())
const notify = (request: NotificationRequest) =>
  hub.page.ask(DesktopNotificationChannels.showNotification, request)

test('a click shows the window only if that was requested, even if the window was replaced since', async () => {
  hub = await startTestHub()
  const isVisible = () => hub.hub.use(uiWrapper).window?.state().visible
  await notify({ title: 'Plain' })
  await notify({ title: 'Signed out', timeoutType: 'never', isOpenWindowOnNotificationClicked: true })
  expect(hub.shell.recorded('notify')).toEqual([
    { title: 'Plain', keep: false },
    { title: 'Signed out', keep: true },
  ])
  hub.hub.use(uiWrapper).createWindow({ isSilent: true })
  hub.shell.clickNotification('Plain')
  expect(isVisible()).toBe(false)
  hub.shell.clickNotification('Signed out')
  expect(isVisible()).toBe(true)
})

test('the call succeeds on a system without notifications', async () => {
  hub = await startTestHub({ prepare: (shell) => (shell.abilities.hasNotifications = false) })
  expect(await notify({ title: 'Done', body: 'Comet' })).toBeNull()
})
