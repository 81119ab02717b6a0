/** The prompt for the analysis of a crash. */
import { buildCrashAnalysisLabel, buildCrashIssueId, writeMention } from '../../../shared/text/mentions.ts'
import type { CrashReference } from '../../../shared/text/mentions.ts'

/** The member's own servers may offer these tools. With all of them the assistant can fix the game's source code. */
const MCP_FILE_TOOLS = [
  'list_allowed_directories',
  'git_set_working_dir',
  'search_files',
  'read_text_file',
  'git_add',
  'git_commit',
]

const hasMcpFileTools = (toolNames: readonly string[]): boolean =>
  MCP_FILE_TOOLS.every((name) => toolNames.includes(name))

interface CrashToAnalyze extends CrashReference {
  exceptionMessage: string
}

export function buildCrashAnalysisPrompt(crash: CrashToAnalyze, toolNames: readonly string[] = []): string {
  const label = buildCrashAnalysisLabel(crash.exceptionMessage)
  const mention = writeMention({ type: '!', label, id: buildCrashIssueId(crash) })
  return hasMcpFileTools(toolNames) ? askToMend(mention) : askForAnalysis(mention)
}

const askForAnalysis = (crash: string) => `Analyze crash ${crash} and provide: 

1. A summary of what likely caused this crash.
2. The possible root cause based on the exception message and callstack.
3. Suggested fixes or debugging steps to resolve it.`

const askToMend = (crash: string) =>
  [
    'Check what folder do you have access to using list_allowed_directories tool, from that result call git_set_working_dir tool to set the allowed directory as git working directory.',
    `Analyze crash ${crash}`,
    "check the top callstack you will find the filename and line number, use search_files tool to search the file that match with the filename, if you found the file then use read_text_file tool to read it's content and give me solution or patch for this crash. Perform the fix directly to the file and then call git_add and git_commit tool put the message you fix the issue with short description. DO NOT CALL any Remote Operations such as git_remote, git_fetch, git_pull, git_push. Otherwise just tell that you can't find the file and give me the regular crash analysis.",
  ].join(' \n\n')
