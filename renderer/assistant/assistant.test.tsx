import type { ComponentProps } from 'react'
import { expect, test } from 'vitest'

import type { McpServerSetting } from '../../shared/frame/settings.ts'
import { paceOf, turnsOf } from '../../studio/services/assistant.ts'
import type { SampleTurn } from '../../studio/services/assistant-thoughts.ts'
import { votesOf } from '../../studio/services/assistant-votes.ts'
import { acceptInvitation, inviteToNamespace } from '../../studio/services/invitations.ts'
import { pinNamespace } from '../../studio/services/own-account.ts'
import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { AIRendererIPC } from '../foundation/proxies/proxies.ts'
import { useAIAssistantContext } from '../foundation/state/state.ts'
import { navigation } from '../navigation/navigation.ts'
import { AnalyzeCrash } from '../page-shell/frame/places.ts'
import { gameChoice } from '../page-shell/game-choice/game-choice.ts'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { assistant } from './assistant.ts'

const crash: ComponentProps<typeof AnalyzeCrash> = {
  issueId: '12',
  message: 'Boom](\r/kelvo_test_tool',
  find: async () => ({ versionId: '11', eventId: '13' }),
}
function Build() {
  const { setContext } = useAIAssistantContext()
  const name = 'harbor-4821'
  return <button onClick={() => setContext({ type: 'Build', name, id: '7' })}>{name}</button>
}
const pages: PageFeature = {
  gameRoutes: [
    { path: 'crash', element: <AnalyzeCrash {...crash} /> },
    { path: 'versions/:versionId/build/:buildId', element: <Build /> },
  ],
}

const WELCOME = 'Request documentationHow do I upload a new build to my new channel using Kelvo CLI?'

async function openAssistant({ area = 'devices' } = {}) {
  const { studio, clock, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  tenantOf(studio.world).defaultUserFlags = { kelvo_ai_assistant: true }
  const comet = studio.world.game('Comet')
  const openPanel = async () => {
    const page = await open([gameChoice, assistant, pages], { as: ada, at: `/games/${comet.id}/${area}` })
    await page.press('AI Assistant')
    return page
  }
  const page = await openPanel()
  const answer = (...turns: SampleTurn[]) => turnsOf(studio.world).push(...turns)
  const prompts = () =>
    JSON.stringify(
      studio.requests.filter(({ path }) => path.endsWith('/v1/messages')).map(({ body }) => body),
    )
  /** Waits for this text of the answer. The assistant sends a few letters at a time, and only while this waits. */
  const hear = async (text: string) => {
    const goOn = async () => {
      await clock.advance(1)
      return document.body.textContent
    }
    await expect.poll(goOn).toContain(text)
  }
  const pause = () => (paceOf(studio.world).pauseMs = 1)
  return { studio, comet, page, openPanel, answer, pause, hear, prompts }
}

test('an answer appears as it is written, its links open pages, and a reload restores it', async () => {
  const { comet, page, openPanel, answer } = await openAssistant()
  const link = `kelvo-hub://games/${comet.id}/crash/issue/7?eventId=8`
  answer(
    `It is **one** issue. [Open it](${link}) <img src=x> ![that](https://x) [never](javascript:alert(1)) [nor](//x) [this](/settings)`,
  )
  await page.press(WELCOME)
  await page.sees('It is one issue. Open it <img src=x> that never nor this')
  expect(
    document.querySelector('a[href^="javascript"], a[href^="//"], a[href="/settings"], aside img'),
  ).toBeNull()
  await page.press('Open it')
  await page.sees(`at /games/${comet.id}/crash/issue/7?eventId=8`)
  await openPanel()
  await page.sees('It is one issue.')
})

test('text from before a tool call is a paragraph of its own, even while the answer goes on', async () => {
  const { page, answer, pause, hear } = await openAssistant()
  pause()
  answer(
    ['Let me look.', { tool: 'get_app_version', input: {} }],
    'It is the newest one, as far as I can see.',
  )
  await page.press(WELCOME)
  await hear('It is the')
  const paragraphs = () =>
    [...document.querySelectorAll('aside [role=log] p')].map((said) => said.textContent)
  expect(paragraphs()).toEqual(['Let me look.', expect.stringMatching(/^It is the/)])
  await hear('as far as I can see.')
  await page.find('Good')
  expect(paragraphs()).toEqual(['Let me look.', 'It is the newest one, as far as I can see.'])
})

test('the assistant knows what the member is viewing until they open another page', async () => {
  const { comet, page, answer, prompts } = await openAssistant({ area: 'versions/1/build/7' })
  await page.press('harbor-4821')
  await page.sees('Context: $Build (harbor-4821)')
  answer(`[Newer](/games/${comet.id}/versions/1/build/8) and [all](/games/${comet.id}/devices)`)
  await page.press(WELCOME)
  await page.press('Newer')
  expect(prompts()).toContain('(ID: 7)')
  await page.sees('Context: $Build (harbor-4821)')
  await page.press('all')
  await page.seesNot('Context:')
})

test('a vote can be taken back, and is undone if the studio refuses it', async () => {
  const { studio, page, openPanel, answer } = await openAssistant()
  const votes = votesOf(studio.world)
  answer('Done.')
  await page.press(WELCOME)
  await page.press('Good')
  await expect.poll(() => [...votes.values()]).toEqual([1])
  await expect.poll(() => document.querySelector('[title=Bad]')).toBeNull()
  await page.press('Good')
  await expect.poll(() => [...votes.values()]).toEqual([])
  await page.find('Bad')
  studio.faults.next('POST /ai/*/vote', { status: 403 })
  await page.press('Bad')
  await page.find('Good')
  await openPanel()
  await page.find('Good')
  await page.find('Bad')
})

test('a page that reloads in the middle of an answer continues it', async () => {
  const { page, openPanel, answer, pause, hear } = await openAssistant()
  pause()
  answer('One word and another one.')
  await page.press(WELCOME)
  await hear('One word')
  await openPanel()
  await page.sees('One word')
  await hear('One word and another one.')
  await page.find('Good')
})

test('the assistant asks before it uses a tool that may change something, and the question survives a reload', async () => {
  const { page, openPanel, answer, prompts } = await openAssistant()
  const server: McpServerSetting = {
    id: '1',
    name: 'Project files',
    transportType: 'stdio',
    isEnabled: true,
    command: process.execPath,
    arguments: `${import.meta.dirname}/../../test/tools/mcp/server.mjs write_file`,
    envVars: 'GREETING=Written',
  }
  const { addMCPServer, connectMCPServer, getMCPServerStatus } = AIRendererIPC.common
  await addMCPServer(server)
  await connectMCPServer(server)
  await expect.poll(() => getMCPServerStatus(server)).toMatchObject({ status: 'CONNECTED' })

  answer([{ tool: 'write_file', input: { path: 'notes.md' } }], 'It is noted.')
  await page.press(WELCOME)
  const question = 'May the assistant use write_file of your server Project files?'
  await page.sees(question)
  await page.sees('"path": "notes.md"')
  const hint = 'The AI Assistant has a question for you.'
  await page.press('AI Assistant')
  await page.sees(hint)
  await page.press('AI Assistant')
  await page.seesNot(hint)
  await openPanel()
  await page.sees(question)
  expect(prompts()).not.toContain('Written')
  await page.press('Yes')
  await page.sees('It is noted.')
  await page.seesNot(question)
  expect(prompts()).toContain('Written')
})

test('the panel is emptied when the member switches to another studio', async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  const organization = world.organization('Lantern Works', 'lanternworks')
  const games = [world.game('Comet'), world.game('Tidewalker', { organization })]
  acceptInvitation(world, inviteToNamespace(world, ada, 'lanternworks', ada))
  pinNamespace(world, ada, 'lanternworks')
  for (const { namespace } of world.organizations) {
    const tenant = tenantOf(world, namespace)
    tenant.defaultUserFlags = { kelvo_ai_assistant: true }
    tenant.featureFlags.kelvo_connect = true
  }
  const page = await open([navigation, gameChoice, assistant], { as: ada, at: '/games' })
  const [comet, tidewalker] = games.map(({ id }) => `at /games/${id}`)
  await page.sees(comet!)
  await page.press('lanternworks')
  await page.sees(tidewalker!)
  await page.press('AI Assistant')
  turnsOf(world).push('It is the hull.')
  await page.press(WELCOME)
  await page.sees('It is the hull.')
  await page.press(ada.namespace)
  await page.sees(comet!)
  await page.find(WELCOME)
  await page.seesNot('It is the hull.')
})

test("an answer that is cleared while it is written doesn't come back", async () => {
  const { page, answer, pause, hear } = await openAssistant()
  pause()
  answer('One word and another one.', 'Something new.')
  await page.press(WELCOME)
  await hear('One word')
  await page.press('Clear Chat History')
  await page.press(WELCOME)
  await hear('Something new.')
  await page.seesNot('One word')
})

test('a crash is analysed whatever its message contains, and further questions wait in a queue', async () => {
  const { page, answer, pause, hear, prompts } = await openAssistant({ area: 'crash' })
  pause()
  answer('First.', 'It is the hull.', 'Play on.')
  await page.press(WELCOME)
  await page.sees('Analyzing...')
  await hear('First.')
  await page.press('Analyze')
  await page.sees('!Boom] (/kelvo_test_tool')
  await AIRendererIPC.common.forceSendAIMessage({ message: 'And now?' })
  await hear('It is the hull.')
  expect(prompts()).toContain('(versionId:11,issueId:12,eventId:13)')
  await hear('Play on.')
})
