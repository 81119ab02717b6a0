import { copyFile, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { aiChannel } from '../../shared/assistant/channels.ts'
import { DEFAULT_APP_SETTING, SETTING_STATE_KEY } from '../../shared/frame/settings.ts'
import type { McpServerSetting } from '../../shared/frame/settings.ts'
import { SessionManagerChannels } from '../../shared/session/channels.ts'
import { StateManagerChannels } from '../../shared/frame/named-states.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import { paceOf, turnsOf } from '../../studio/services/assistant.ts'
import { startStudio } from '../../studio/studio.ts'
import type { Studio } from '../../studio/studio.ts'
import type { Member } from '../../studio/world/rows.ts'
import { scopedLogSettled } from '../frame/logs/logs.ts'
import { isRunning } from '../processes/process-facts.ts'
import { manualClock } from '../../test/clock.ts'
import type { ManualClock } from '../../test/clock.ts'
import { startTestHub } from '../../test/harness/hub.ts'
import type { TestHub } from '../../test/harness/hub.ts'
import { isWindows } from '../../test/test-platform.ts'
import { startWebServer } from '../../test/tools/mcp/web-server.ts'

/** The studio's clock. It only moves when a test moves it, so a test can look at an unfinished answer. */
let clock: ManualClock
let studio: Studio
let hub: TestHub
beforeEach(async () => {
  clock = manualClock(Date.now())
  studio = await startStudio({ clock })
  hub = await startTestHub({ studio: { buildVars: studio.hubVars } })
  await signIn(studio.world.member('Ada Brandt', 'admin'))
})
afterEach(async () => {
  await hub.stop()
  await studio.stop()
})

const signIn = (member: Member) =>
  hub.page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(studio.signIn(member))!)

const SERVICE = 'POST /ai/*/v1/messages'

async function ask(message: string, gameId?: string) {
  const finished = hub.page.hear(aiChannel.onFinish)
  const pieces = hub.page.hear(aiChannel.onReceivedText)
  await hub.page.ask(aiChannel.sendPrompt, { message, context: null, ...(gameId && { gameId }) })
  return { finish: await finished.until(), pieces: pieces.all }
}
const load = () => hub.page.ask(aiChannel.loadChatHistory, null)

test('a question about crashes is answered with data of the studio, streamed in pieces, and stored', async () => {
  const comet = studio.world.game('Comet')
  const build = comet.version('1.0').build({ platform: 'windows' })
  comet.crash('Hull released', { build, times: 3 })
  const { finish, pieces } = await ask('Why does it crash?', comet.id)
  expect(finish.content).toContain('[Hull released](kelvo-hub://games/')
  expect(pieces.join('')).toBe(finish.content.trimStart())
  expect(await load()).toMatchObject([
    { role: 'user', content: 'Why does it crash?' },
    { role: 'assistant', content: finish.content, id: finish.id },
  ])
})

/** The tool results in the last request to the model. */
function toolResults(): string[] {
  const { messages } = studio.requests.at(-1)!.body as { messages: { content: { content: string }[] }[] }
  return messages.at(-1)!.content.map(({ content }) => content)
}

test("a crash with very long texts leaves room for the others in the tool's result", async () => {
  const comet = studio.world.game('Comet')
  const build = comet.version('1.0').build({ platform: 'windows' })
  const long = 'x'.repeat(1_000_000)
  const frame = { function: long, location: long, line_number: 1, module: long, is_ignored: false }
  comet.crash(long, { build, times: 4, callstack: [frame] })
  comet.crash('Hull released', { build, times: 3 })
  const time = { start_time: studio.world.time(30), end_time: studio.world.time() }
  const input = { game_id: comet.id, ...time }
  const uses = ['get_all_crash_issue_list', 'get_all_crash_event_list'].map((tool) => ({ tool, input }))
  turnsOf(studio.world).push(uses, 'It is the hull.')
  await ask('Why does it crash?', comet.id)
  for (const result of toolResults()) {
    expect(result.length).toBeLessThan(50_000)
    expect(result).toContain('Hull released')
  }
})

test('a question is answered even if the token has expired, as after a long sleep', async () => {
  await clock.advance(2 * 60 * 60 * 1000)
  expect((await ask('Hello')).finish.content).toContain('Hello!')
})

test('headers and keys for other services on this machine are never sent to the studio', async () => {
  vi.stubEnv('ANTHROPIC_CUSTOM_HEADERS', 'X-Gateway: secret\nauthorization: Bearer secret')
  await ask('Hello').finally(() => vi.unstubAllEnvs())
  const { headers } = studio.requests.at(-1)!
  expect(headers).toHaveProperty('x-api-key')
  expect(JSON.stringify(headers)).not.toContain('secret')
})

test('a page that loads in the middle of an answer gets the text so far', async () => {
  const pace = paceOf(studio.world)
  pace.pauseMs = 1000
  turnsOf(studio.world).push('It has begun, and it goes on for a while.')
  const [pieces, finished] = [hub.page.hear(aiChannel.onReceivedText), hub.page.hear(aiChannel.onFinish)]
  const underWay = () => hub.page.ask(aiChannel.getAnswerUnderWay, null)
  expect(await underWay()).toBeNull()
  await hub.page.ask(aiChannel.sendPrompt, { message: 'Hello', context: null })
  expect(await underWay()).toEqual({ text: '', tools: [] })
  await expect.poll(() => clock.advance(1000).then(() => pieces.all.length)).toBeGreaterThan(0)
  expect(await underWay()).toEqual({ text: pieces.all.join(''), tools: [] })
  pace.pauseMs = 0
  await clock.advance(1000)
  await finished.until()
  expect(await underWay()).toBeNull()
})

test("a page that loads while the model thinks about a tool's result still shows that tool", async () => {
  paceOf(studio.world).pauseMs = 1000
  turnsOf(studio.world).push([{ tool: 'get_app_version', input: {} }], 'It is new.')
  const ended = hub.page.hear(aiChannel.onToolUseEnd)
  await hub.page.ask(aiChannel.sendPrompt, { message: 'Hello', context: null })
  const tools = [{ ...(await ended.until()), isOver: true }]
  expect(await hub.page.ask(aiChannel.getAnswerUnderWay, null)).toMatchObject({ tools })
})

test('a question is stored before the assistant asks whether it belongs to the earlier conversation', async () => {
  await ask('Hello')
  studio.faults.every(SERVICE, { delayMs: 1000 })
  await hub.page.ask(aiChannel.sendPrompt, { message: 'Hello again', context: null })
  await expect.poll(load).toMatchObject([{}, {}, { content: 'Hello again' }])
})

const LONG_ANSWER = 'It is the hull. '.repeat(13)
test.each([
  ['is accepted', [LONG_ANSWER], `${'\n\n'.repeat(10)}${LONG_ANSWER}`],
  ['is requested once more if the last text is short', ['Well.', 'It is the hull.'], 'It is the hull.'],
])('after ten rounds of tools an answer %s', async (_what, said, content) => {
  const use = { tool: 'get_app_version', input: {} }
  turnsOf(studio.world).push(...Array.from({ length: 10 }, () => [use, use]), ...said)
  expect((await ask('Why?')).finish.content).toBe(content)
  const asked = studio.requests.filter(({ path: to }) => to.endsWith('/v1/messages'))
  const offers = asked.map(({ body }) => 'tools' in (body as object))
  expect(offers).toEqual([...Array<boolean>(10).fill(true), ...said.map(() => false)])
  const roles = asked.map(
    ({ body }) => (body as { system: { text: string }[] }).system[0]!.text.split(':')[0],
  )
  expect(roles).toEqual(['Role', ...asked.slice(1).map(() => 'CRITICAL')])
})

const LOOK = { tool: 'get_app_version', input: {} }
test.each([
  ['before a tool call can continue', [['\n\n', LOOK], 'It is new.'], expect.stringContaining('It is new.')],
  ['after its tools have run is asked for an answer', [[LOOK], [], 'It is new.'], 'It is new.'],
  ['at all causes an error message', [[]], expect.stringContaining('Please try again.')],
])('a model that says nothing %s', async (_what, turns, content) => {
  turnsOf(studio.world).push(...turns)
  expect((await ask('How old is this hub?')).finish.content).toEqual(content)
})

test('messages and votes survive a restart, even if the file is damaged', async () => {
  const { finish } = await ask('Hello')
  await hub.page.ask(aiChannel.updateChatHistory, { id: finish.id!, vote: 1 })
  const said = await load()
  expect(said).toMatchObject([{ content: 'Hello' }, { id: finish.id, vote: 1 }])
  await hub.restart()
  expect(await load()).toEqual(said)
  for (const vote of [0, -1] as const) {
    await writeFile(path.join(hub.hub.userDataDir, 'persist/ai-chat-history'), 'damaged')
    expect(await load()).toMatchObject([{ content: 'Hello' }, { id: finish.id }])
    await hub.page.ask(aiChannel.updateChatHistory, { id: finish.id!, vote })
    expect(await load()).toMatchObject([{}, { vote }])
  }
})

test('a question whose answer was cut off by the end of the hub gets a reply that asks to try again', async () => {
  studio.faults.every(SERVICE, { delayMs: 1000 })
  await hub.page.ask(aiChannel.sendPrompt, { message: 'Hello', context: null })
  await expect.poll(load).toMatchObject([{ content: 'Hello' }])
  await hub.restart()
  expect(await load()).toMatchObject([
    { content: 'Hello' },
    { role: 'assistant', content: expect.stringContaining('Please try again') },
  ])
})

const program = path.join(import.meta.dirname, '../../test/tools/mcp/server.mjs')
const serverWith = (tool: string): McpServerSetting => ({
  id: tool,
  name: 'Sample',
  transportType: 'stdio',
  isEnabled: true,
  command: process.execPath,
  arguments: `${program} ${tool}`,
  envVars: 'GREETING=Ahoy==',
})

/** Resolves once the server is connected, with the status events from then on. */
async function connect(server: McpServerSetting) {
  const states = hub.page.hear(aiChannel.onMCPServerEvent)
  await hub.page.ask(aiChannel.addMCPServer, server)
  await hub.page.ask(aiChannel.connectMCPServer, server)
  await states.until(({ status }) => status === 'CONNECTED')
  return states
}
const toolNames = () => hub.page.ask(aiChannel.getAvailableToolNames, null)

/** Answers the next question about the use of a tool, and returns that question. */
async function answerToolQuestion(isAllowed: boolean) {
  const questions = hub.page.hear(aiChannel.onToolQuestion)
  const question = (await questions.until((one) => one !== null))!
  questions.stop()
  await hub.page.ask(aiChannel.answerToolQuestion, { id: question.id, isAllowed })
  return question
}

test("the model can use a tool of the member's own server until that server is removed", async () => {
  const states = await connect(serverWith('greet'))
  turnsOf(studio.world).push([{ tool: 'greet', input: {} }], 'Done.')
  await Promise.all([ask('Greet me'), answerToolQuestion(true)])
  expect(JSON.stringify(studio.requests.at(-1)?.body)).toContain('Ahoy==')
  await scopedLogSettled()
  const log = await readFile(path.join(hub.hub.userDataDir, 'log/ai-assistant.log'), 'utf8')
  expect(log).toMatch(/executeToolCall.*"greet"/)
  expect(log).not.toContain('Ahoy')
  turnsOf(studio.world).push([{ tool: 'get_mcp_server_summary', input: {} }], 'Done.')
  await ask('Which servers do I have?')
  const [summary = ''] = toolResults()
  expect(JSON.parse(summary)).toMatchObject({ greet: { name: 'Sample', status: 'CONNECTED' } })
  expect(summary).not.toMatch(/Ahoy|server\.mjs/)
  await hub.page.ask(aiChannel.removeMCPServer, 'greet')
  await states.until(({ status }) => status === 'DISCONNECTED')
  expect(await toolNames()).not.toContain('greet')
  await connect(serverWith('greet'))
  expect(await toolNames()).toContain('greet')
})

test.each([
  ['runs', true, 'Ahoy=='],
  ['is refused', false, 'The user does not allow the tool greet'],
])(
  'the member is asked only once about a tool that may change something, which then %s',
  async (_, isAllowed, told) => {
    await connect(serverWith('greet'))
    await connect(serverWith('look'))
    const questions = hub.page.hear(aiChannel.onToolQuestion)
    const input = { lines: Array<string>(10).fill('x'.repeat(10_000)), path: '\u202Enotes.md' }
    const [greet, look] = [
      { tool: 'greet', input },
      { tool: 'look', input: {} },
    ]
    turnsOf(studio.world).push([look, greet, greet], 'Done.', [greet], 'Done.', [greet], 'Done.')
    const [question] = await Promise.all([answerToolQuestion(isAllowed), ask('Greet me')])
    expect(question).toMatchObject({ server: 'Sample', tool: 'greet' })
    expect(question.input).toMatch(
      /^\{\s+"path": "\\u202enotes.md",\s+"lines": \[\s+"x{300}… \(9700 more characters\)",/,
    )
    expect(toolResults()).toEqual(['Ahoy==', told, told].map((text) => expect.stringContaining(text)))
    await ask('And again')
    expect(toolResults()).toEqual([expect.stringContaining(told)])
    expect(questions.all).toEqual([question, null])

    await hub.page.ask(aiChannel.clearChatHistory, null)
    await Promise.all([answerToolQuestion(true), ask('Greet me')])
    expect(toolResults()).toEqual([expect.stringContaining('Ahoy==')])
  },
)

test('questions about tools are asked one at a time, and clearing the conversation refuses the open ones', async () => {
  await connect(serverWith('greet'))
  const states = await connect(serverWith('die'))
  turnsOf(studio.world).push([
    { tool: 'greet', input: {} },
    { tool: 'die', input: {} },
  ])
  const questions = hub.page.hear(aiChannel.onToolQuestion)
  const isAbout = (tool: string) => questions.until((question) => question?.tool === tool)
  await hub.page.ask(aiChannel.sendPrompt, { message: 'Try both', context: null })
  const first = (await isAbout('greet'))!
  expect(await hub.page.ask(aiChannel.getAnswerUnderWay, null)).toMatchObject({ question: first })
  for (const _press of [1, 2]) {
    await hub.page.ask(aiChannel.answerToolQuestion, { id: first.id, isAllowed: true })
  }
  const second = await isAbout('die')
  expect(questions.all).toEqual([first, null, second])
  await hub.page.ask(aiChannel.clearChatHistory, null)
  expect((await ask('Hello')).finish.content).toContain('Hello!')
  expect(await toolNames()).toContain('die')
  expect(states.all).toEqual([expect.objectContaining({ status: 'CONNECTED' })])
})

test("tools that the service would refuse don't keep the assistant from answering", async () => {
  for (const [at, tool] of ['greet', 'greet', 'files.read', 'choose', 'filter'].entries()) {
    await connect({ ...serverWith(tool), id: `server-${at}` })
  }
  expect((await toolNames()).slice(-4)).toEqual([
    'get_mcp_server_available_tools',
    'greet',
    'choose',
    'filter',
  ])
  expect((await ask('Hello')).finish.content).toContain('Hello!')
  // Two servers offer this tool, so it is unclear which one is meant.
  turnsOf(studio.world).push([{ tool: 'greet', input: {} }], 'Done.')
  await ask('Greet me')
  expect(JSON.stringify(studio.requests.at(-1)?.body)).toMatch(/"tool_result"[^}]+"content":""/)
})

test('a server that writes a log between its answers gets no extra requests', async () => {
  await connect(serverWith('log'))
  turnsOf(studio.world).push([{ tool: 'log', input: {} }], 'Done.')
  await Promise.all([ask('Count'), answerToolQuestion(true)])
  expect(toolResults()).toEqual([expect.stringMatching(/"\d requests"/)])
})

test('only the servers of the member who is signed in are connected', async () => {
  const [ada, bob] = [studio.world.members[0]!, studio.world.member('Bob Castell')]
  const mcpServers = [
    { ...serverWith('greet'), userId: ada.userId },
    { ...serverWith('die'), userId: bob.userId },
  ]
  const data = JSON.stringify({ ...DEFAULT_APP_SETTING, mcpServers })
  await hub.page.ask(StateManagerChannels.savePersistentNamedStateAsync, { key: [SETTING_STATE_KEY], data })
  const own = async () => (await toolNames()).filter((name) => name === 'greet' || name === 'die')

  await hub.restart()
  await expect.poll(own).toEqual(['greet'])
  await signIn(bob)
  await expect.poll(own).toEqual(['die'])
  await hub.page.ask(SessionManagerChannels.clearSession, null)
  await expect.poll(own).toEqual([])
  await signIn(ada)
  await expect.poll(own).toEqual(['greet'])
})

test("a server that dies during a call doesn't stop the answer, and reconnects by itself", async () => {
  await hub.restart({ clock })
  const states = await connect(serverWith('die'))
  turnsOf(studio.world).push([{ tool: 'die', input: {} }], 'I could not ask it.')
  const [{ finish }] = await Promise.all([ask('Try it'), answerToolQuestion(true)])
  expect(finish.content).toContain('I could not ask it.')
  await states.until(({ message }) => message === 'Reconnecting... attempt: 1')
  await clock.advance(2000)
  await expect.poll(toolNames).toContain('die')
})

test('a server that is not ready at the first try is tried once more', async () => {
  await hub.restart({ clock })
  const lateProgram = path.join(hub.folder, 'server.mjs')
  const server = { ...serverWith('greet'), arguments: `${lateProgram} greet` }
  const states = hub.page.hear(aiChannel.onMCPServerEvent)
  await hub.page.ask(aiChannel.addMCPServer, server)
  await hub.page.ask(aiChannel.connectMCPServer, server)
  await states.until(({ status }) => status === 'ERROR')
  await copyFile(program, lateProgram)
  await clock.advance(2000)
  await states.until(({ status }) => status === 'CONNECTED')
})

async function connectToWeb() {
  const web = await startWebServer()
  onTestFinished(web.stop)
  const headers = [{ key: 'X-Key', value: 'open' }]
  const server: McpServerSetting = {
    ...serverWith('web'),
    transportType: 'http',
    serverUrl: web.url,
    headers,
  }
  return { web, states: await connect(server) }
}

test("a server's very long result is shortened for the model", async () => {
  await connectToWeb()
  turnsOf(studio.world).push([{ tool: 'greet', input: { name: `A${'👋'.repeat(100_000)}` } }], 'Done.')
  await Promise.all([ask('Greet everybody'), answerToolQuestion(true)])
  const [result = ''] = toolResults()
  expect(result).toMatch(/^.{100000}\n\n\[Shortened: the whole result has \d+ characters\]$/s)
  // The service refuses half of an emoji.
  expect(result.isWellFormed()).toBe(true)
})

test('several very long results are shortened together, while a short one after them stays whole', async () => {
  await connectToWeb()
  const greet = (name: string) => ({ tool: 'greet', input: { name } })
  const long = greet('A'.repeat(200_000))
  turnsOf(studio.world).push([long, long, long], [long, greet('Ada')], 'Done.')
  await Promise.all([ask('Greet everybody'), answerToolQuestion(true)])
  const [cut = '', whole] = toolResults()
  expect(cut).toMatch(/Ahoy A+\n\n\[Shortened/)
  expect(cut.length).toBeLessThan(10_000)
  expect(whole).toMatch(/Ahoy Ada"/)
})

test('a web server stays connected while it can list its tools, even if a stream is cut', async () => {
  await hub.restart({ clock })
  const { web, states } = await connectToWeb()
  turnsOf(studio.world).push([{ tool: 'greet', input: { name: 'Ada' } }], 'Done.')
  await Promise.all([ask('Greet me'), answerToolQuestion(true)])
  expect(toolResults()).toEqual([expect.stringContaining('Ahoy Ada')])

  const listed = web.count('tools/list')
  web.cutStreams()
  await expect.poll(() => web.count('tools/list')).toBeGreaterThan(listed)
  expect(await toolNames()).toContain('greet')
  expect(states.all.map(({ status }) => status)).toEqual(['CONNECTED'])
  await web.stop()
  expect(await toolNames()).not.toContain('greet')
})

test.each<[string, Partial<McpServerSetting>, RegExp]>([
  [
    'refuses the request',
    { transportType: 'http', serverUrl: '/nobody' },
    /^The server answered 404 Not Found$/,
  ],
  [
    'does not exist',
    { transportType: 'http', serverUrl: 'http://127.0.0.1:1' },
    /^The server can't be reached: ./,
  ],
  [
    'has a password in its address',
    { transportType: 'http', serverUrl: 'http://ada:secret@127.0.0.1:1' },
    /^\[Sample\] The server's address can't hold a name or password\. Send them in a header\.$/,
  ],
  ['has no address', { transportType: 'http' }, /^\[Sample\] Server URL cannot be empty$/],
  // On Windows the command shell starts, finds no such program and exits.
  ['names a missing program', { command: 'no-such-program' }, /ENOENT|^Connection closed$/],
])('connecting to a server that %s fails with the reason', async (_what, changes, message) => {
  const serverUrl = changes.serverUrl?.startsWith('/')
    ? studio.baseUrl + changes.serverUrl
    : changes.serverUrl
  const server = { ...serverWith('greet'), ...changes, ...(serverUrl && { serverUrl }) }
  const states = hub.page.hear(aiChannel.onMCPServerEvent)
  await hub.page.ask(aiChannel.addMCPServer, server)
  await hub.page.ask(aiChannel.connectMCPServer, server)
  expect(await states.until()).toMatchObject({ status: 'ERROR', message: expect.stringMatching(message) })
})

test.each([
  ['is removed', () => hub.page.ask(aiChannel.removeMCPServer, 'mute')],
  ['loses its hub', () => hub.restart()],
])('a server that %s while it is still connecting is stopped', async (_what, leave) => {
  const pidFile = path.join(hub.folder, 'pid')
  const server = { ...serverWith('mute'), arguments: `${program} mute ${pidFile}` }
  await hub.page.ask(aiChannel.addMCPServer, server)
  await hub.page.ask(aiChannel.connectMCPServer, server)
  const readPid = async () => Number(await readFile(pidFile, 'utf8').catch(() => ''))
  await expect.poll(readPid).toBeGreaterThan(0)
  expect(await hub.page.ask(aiChannel.getMCPServerStatus, server)).toMatchObject({ status: 'CONNECTING' })
  await leave()
  expect(isRunning(await readPid())).toBe(false)
  await expect(hub.page.ask(aiChannel.getMCPServerStatus, server)).rejects.toThrow('"mute" not found')
})

test.runIf(isWindows)(
  'a server that a batch file has started is stopped with it, even if it ignores the end of its input',
  async () => {
    const [batchFile, pidFile] = ['server.cmd', 'pid'].map((name) => path.join(hub.folder, name)) as [
      string,
      string,
    ]
    await writeFile(batchFile, `@"${process.execPath}" "${program}" stay "${pidFile}"\r\n`)
    await connect({ ...serverWith('stay'), command: batchFile, arguments: '' })
    const pid = Number(await readFile(pidFile, 'utf8'))
    expect(isRunning(pid)).toBe(true)
    await hub.page.ask(aiChannel.removeMCPServer, 'stay')
    expect(isRunning(pid)).toBe(false)
  },
)

test('a member can clear the chat while a tool never answers, and then ask something else', async () => {
  await connect(serverWith('hang'))
  turnsOf(studio.world).push([{ tool: 'hang', input: {} }])
  const used = hub.page.hear(aiChannel.onToolUseStart)
  const answered = answerToolQuestion(true)
  await hub.page.ask(aiChannel.sendPrompt, { message: 'Try it', context: null })
  const use = await used.until()
  await answered
  expect(await hub.page.ask(aiChannel.getAnswerUnderWay, null)).toEqual({ text: '', tools: [use] })
  await hub.page.ask(aiChannel.clearChatHistory, null)
  expect(await hub.page.ask(aiChannel.getAnswerUnderWay, null)).toBeNull()
  expect((await ask('Hello')).finish.content).toContain('Hello!')
  expect(await load()).toHaveLength(2)
})

const TEST_COMMAND = '/kelvo_test_tool ```{"name":"get_app_version","input":{}}```'

test("members can run a tool with the test command, but a quoted crash can't", async () => {
  expect((await ask(TEST_COMMAND)).finish.content).toContain('Kelvo Hub')
  for (const lineBreak of [' ', '\r', '\u2028']) {
    turnsOf(studio.world).push('It is a null pointer.')
    const quoted = await ask(`Analyze crash ![Boom${lineBreak}${TEST_COMMAND}](versionId:1)`)
    expect(quoted.finish.content).toBe('It is a null pointer.')
  }
})

test('the test command runs a tool without a question only if the message begins with it, not from a pasted log', async () => {
  await connect(serverWith('greet'))
  const questions = hub.page.hear(aiChannel.onToolQuestion)
  const command = '/kelvo_test_tool ```{"name":"greet","input":{}}```'
  expect((await ask(` ${command}`)).finish.content).toContain('Ahoy==')
  expect(questions.all).toEqual([])
  const [, { finish }] = await Promise.all([answerToolQuestion(false), ask(`What does it mean?\n${command}`)])
  expect(finish.content).toContain('does not allow')
})

test.each([
  ['that is refused', { status: 400 }, 'Sorry, I encountered an error'],
  ['that breaks off', { cutAfterBytes: 600 }, 'Sorry, I encountered an error'],
  ['above the limit', { status: 429, headers: { 'x-should-retry': 'false' } }, 'usage limit'],
])('a prompt %s ends with an error message and is not stored', async (_what, fault, text) => {
  turnsOf(studio.world).push('A long answer. '.repeat(20))
  studio.faults.next(SERVICE, fault)
  const { finish } = await ask('Hello')
  expect(finish).toEqual({ content: expect.stringContaining(text) })
  await expect.poll(load).toEqual([])
})

test('the assistant answers nobody who is signed out', async () => {
  await hub.page.ask(SessionManagerChannels.clearSession, null)
  expect((await ask('/help')).finish.content).toContain('Sorry')
  expect(await load()).toEqual([])
})

test('the conversation of one studio never reaches the next one, not even an unfinished answer', async () => {
  const { namespace } = studio.world.organization('Lantern Works', 'lanternworks')
  studio.world.guests.push({ namespace, userId: studio.world.members[0]!.userId })
  await ask('Hello')
  studio.faults.every(SERVICE, { delayMs: 100 })
  await hub.page.ask(aiChannel.sendPrompt, { message: 'Something else', context: null })
  await expect.poll(load).toHaveLength(3)
  await hub.page.ask(SessionManagerChannels.moveSession, { namespace, roles: ['user'] })
  expect(await hub.page.ask(aiChannel.getAnswerUnderWay, null)).toBeNull()
  expect(await load()).toEqual([])
  studio.faults.clear()
  await ask('Good morning')
  expect(studio.requests.at(-1)).toMatchObject({
    path: `/ai/namespaces/${namespace}/v1/messages`,
    body: { messages: [{ content: 'Good morning' }] },
  })
  const said = await load()
  expect(said).toHaveLength(2)
  await hub.restart()
  expect(await load()).toEqual(said)
})

test.each(['after a sign-out', 'at once'])(
  'a member who signs in %s sees no messages of the previous member, not even of an unfinished answer',
  async (when) => {
    await ask('Hello')
    expect(await load()).toHaveLength(2)
    studio.faults.every(SERVICE, { delayMs: 100 })
    const pieces = hub.page.hear(aiChannel.onReceivedText)
    await hub.page.ask(aiChannel.sendPrompt, { message: 'Something else', context: null })
    await expect.poll(load).toHaveLength(3)
    if (when !== 'at once') await hub.page.ask(SessionManagerChannels.clearSession, null)
    await signIn(studio.world.member('Bob Castell'))
    await expect.poll(load).toEqual([])
    studio.faults.clear()
    await clock.advance(100)
    const { finish } = await ask('Good morning')
    expect(pieces.all.join('')).toBe(finish.content)
    expect(await load()).toMatchObject([{ content: 'Good morning' }, { content: finish.content }])
  },
)
