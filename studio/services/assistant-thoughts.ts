/** The sample assistant: it chooses tools by the words of the question, and then describes their results. */
import { MENTION_REGEX } from '../../shared/text/mentions.ts'
import { formatBytes } from '../../shared/text/sizes.ts'
import { toSnakeCase } from '../../shared/text/strings.ts'
import { blocksIn } from './assistant-request.ts'
import type { Asked } from './assistant-request.ts'

interface ToolUse {
  tool: string
  input: Record<string, unknown>
}

/** The assistant's next turn: either a text, or a list of tool uses with optional text between them. */
export type SampleTurn = string | readonly (string | ToolUse)[]

/** The first pattern that matches the question decides which tools are used. */
const QUESTIONS: readonly (readonly [question: RegExp, ...tools: string[]])[] = [
  [/\bhow (do|can|to|does)\b|documentation/i, 'search_documentations'],
  [/version of the hub/i, 'get_app_version'],
  [/crash/i, 'get_all_crash_issue_list', 'get_versions', 'get_channels'],
  [/feedback|bug report/i, 'get_all_feedback_list'],
  [/popular|unsubscribed/i, 'get_unsubscribed_channel_activities'],
  [/activity|busy|played/i, 'get_channel_activity'],
  [/outdated|been updated/i, 'get_outdated_channels'],
  [/disk|space/i, 'get_all_disk_usage'],
  [/installed|downloaded/i, 'get_downloaded_builds'],
  [/size|grow/i, 'get_build_size_analysis'],
  [/channel|playtest/i, 'get_channels'],
  [/version|build/i, 'get_versions'],
  [/platform/i, 'get_platforms'],
  [/who am i|my (name|account)/i, 'get_current_user'],
]

type Row = Record<string, string | number>

function table(title: string, columns: Record<string, (row: Row) => string | number>) {
  const line = (cells: readonly (string | number)[]) => `| ${cells.join(' | ')} |`
  const names = Object.keys(columns)
  return (found: unknown) => {
    const rows = (found as Row[]).slice(0, 10)
    if (rows.length === 0) return `${title}: I found none in that time.`
    const lines = rows.map((row) => line(Object.values(columns).map((cell) => cell(row))))
    return [`${title}:`, '', line(names), line(names.map(() => '---')), ...lines].join('\n')
  }
}
const field = (name: string) => (row: Row) => row[name] ?? ''
const link = (name: string, address: string) => (row: Row) =>
  `[${String(row[name]).replaceAll('|', '/')}](${row[address]})`
const channel = { Channel: link('channelName', 'channelRoute') }
const activity = { ...channel, Downloads: field('download_count'), Plays: field('play_count') }

/** Turns the result of a tool into text. Results of the member's own MCP servers are quoted as they are. */
const TELL: Record<string, (found: never) => string> = {
  search_documentations: ([page]: Row[]) =>
    page
      ? `${page['content_preview']}\n\nRead more: ${page['docs_url']}`
      : 'Not found in Kelvo documentation.',
  get_all_crash_issue_list: table('These issues cause the crashes', {
    Issue: link('exception_message', 'crash_route'),
    Version: field('game_version_name'),
    Crashes: field('crashes'),
    Players: field('users'),
  }),
  get_crash_detail: ({ exception_message, version_name, build_name, stacktrace }: Row) =>
    `**${exception_message}** in ${version_name}, ${build_name}:\n\n\`\`\`\n${stacktrace}\n\`\`\``,
  get_all_feedback_list: table('Players have sent', { Feedback: link('title', 'feedback_url') }),
  get_unsubscribed_channel_activities: table('Channels that you do not follow', activity),
  get_channel_activity: table('What happens in the channels', activity),
  get_outdated_channels: table('The longest without an update', {
    Channel: field('name'),
    Updated: field('updated_at'),
  }),
  get_all_disk_usage: table('Your disks', {
    Disk: field('diskPath'),
    Free: ({ free }) => formatBytes(Number(free)),
    Used: field('usedPercentage'),
  }),
  get_downloaded_builds: table('Installed on this machine', {
    Build: field('buildName'),
    Version: field('versionName'),
    Size: ({ buildSize }) => formatBytes(Number(buildSize)),
  }),
  get_build_size_analysis: table('The newest builds', {
    Build: field('buildName'),
    Platform: field('platformName'),
    Size: ({ buildSize }) => formatBytes(Number(buildSize)),
  }),
  get_channels: table('Channels of the game', { ...channel, Members: field('memberCount') }),
  get_channel_detail: ({ name, type, trackBuilds }: { name: string; type: string; trackBuilds: Row[] }) =>
    `**${name}** is a ${type} channel. ${table('Its tracks', { Track: field('name') })(trackBuilds)}`,
  get_build_detail: ({ build_name, platform_name, release_notes }: Row) =>
    `**${build_name}** is a build for ${platform_name}. ${release_notes}`,
  get_versions: table('The newest versions', {
    Version: field('version_string'),
    Builds: field('total_builds'),
    Crashes: field('total_crashes'),
  }),
  get_platforms: ({ data }: { data: Row[] }) => table('Platforms', { Name: field('name') })(data),
  get_current_user: ({ displayName }: Row) => `You are **${displayName}**.`,
  get_app_version: ({ productName, version }: Row) => `This is ${productName} **${version}**.`,
}

const SAMPLE_PAGE = `<!doctype html>
<style>body { font: 16px sans-serif; display: grid; place-items: center; height: 90vh }</style>
<button onclick="this.textContent = 'Clicked ' + ++count">Click me</button>
<script>let count = 0</script>`

/** Mentions are looked up by their id, or by several ids such as "versionId:1,issueId:2". */
const MENTIONED: Record<string, string> = {
  '#': 'get_channel_detail',
  $: 'get_build_detail',
  '!': 'get_crash_detail',
}

function readIds(value: string): Record<string, string> {
  const ids = value.split(',').map((part) => part.split(':'))
  return Object.fromEntries(
    ids.map(([name = '', id]) => (id ? [toSnakeCase(name), id] : ['channel_id', name])),
  )
}

function chooseTools(question: string, offered: readonly string[]): ToolUse[] {
  const mentions = [...question.matchAll(MENTION_REGEX)].flatMap(([, sign = '', , value = '']) =>
    MENTIONED[sign] ? [{ tool: MENTIONED[sign], input: readIds(value) }] : [],
  )
  if (mentions.length > 0) return mentions
  const known = QUESTIONS.find(([asked]) => asked.test(question))?.slice(1) ?? []
  // A tool of the member's own servers is used if the question contains its name.
  const named = offered.filter((name) => question.includes(name))
  return [...known, ...named].map((tool) => ({ tool: String(tool), input: {} }))
}

export function think({ system = [], messages, tools = [] }: Asked): SampleTurn {
  const last = blocksIn(messages.at(-1)!)
  if (last.some(({ type }) => type === 'tool_result')) return tellResults(messages)
  const question = last.map((block) => block.text).join('\n')
  if (/\b(page|html)\b/i.test(question)) return `Here it is:\n\n\`\`\`html\n${SAMPLE_PAGE}\n\`\`\``
  const game_id = /game with ID: ([\w-]+)/.exec(system.map((block) => block.text).join('\n'))?.[1]
  const keywords = question.match(/\w{4,}/g)?.join(' ')
  const usable = tools.filter(
    ({ input_schema }) => game_id || !('game_id' in Object(input_schema['properties'])),
  )
  const offered = usable.map(({ name }) => name)
  const uses = chooseTools(question, offered).filter(({ tool }) => offered.includes(tool))
  if (uses.length === 0) return 'Hello! Ask me about the **crashes**, channels and versions of your game.'
  return uses.map(({ tool, input }) => ({ tool, input: { game_id, keywords, ...input } }))
}

function tellResults(messages: Asked['messages']): string {
  const uses = messages.flatMap(blocksIn)
  const told = blocksIn(messages.at(-1)!).map(({ tool_use_id, content }) => {
    const name = uses.find(({ id }) => id === tool_use_id)?.name ?? ''
    return tellResult(name, String(content))
  })
  return told.join('\n\n')
}

function tellResult(tool: string, result: string): string {
  try {
    const found = JSON.parse(result) as never
    return TELL[tool]?.(found) ?? `${tool} answers: ${result}`
  } catch {
    return `I could not look that up with ${tool}.`
  }
}
