import { expect, test } from 'vitest'

import type { McpServerSetting } from '../../../shared/frame/settings.ts'
import { AIRendererIPC } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { useServerStates } from './server-connections.ts'

const server: McpServerSetting = {
  id: '1',
  name: 'Assets',
  transportType: 'http',
  isEnabled: true,
  serverUrl: 'http://127.0.0.1:1',
}
const servers = [server]
const State = () => <p>It is {useServerStates(servers)(server).status}</p>

test('a server that has just failed shows its error, even if an older status arrives later', async () => {
  const { studio, open } = await startScreenTest()
  const real = window.hubShell!
  const answer = Promise.withResolvers<unknown>()
  window.hubShell = {
    ...real,
    invoke: (name, value) =>
      name.endsWith('getMCPServerStatus') ? answer.promise : real.invoke(name, value),
  }
  const page = await open(<State />, { as: studio.world.member('Ada Brandt') })
  await page.sees('It is DISCONNECTED')
  await AIRendererIPC.common.addMCPServer(server)
  await AIRendererIPC.common.connectMCPServer(server)
  await page.sees('It is ERROR')
  answer.resolve({ mcp_server_id: server.id, status: 'CONNECTING' })
  // React may need several tasks to draw the answer.
  for (let task = 0; task < 5; task++) await new Promise((resolve) => setTimeout(resolve, 0))
  expect(document.body.textContent).toContain('It is ERROR')
})
