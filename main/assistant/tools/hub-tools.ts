import type { McpServers } from '../mcp/servers.ts'
import {
  GetBuildDetailToolDescription,
  GetBuildSizeAnalysisToolDescription,
  GetDownloadedBuildToolDescription,
} from './build-tools.ts'
import {
  GetChannelActivityToolDescription,
  GetChannelDetailToolDescription,
  GetChannelsToolDescription,
  GetOutdatedChannelsToolDescription,
  GetUnsubscribedChannelActivityToolDescription,
} from './channel-tools.ts'
import {
  GetAllCrashEventListToolDescription,
  GetAllCrashIssueListToolDescription,
  GetCrashDetailToolDescription,
} from './crash-tools.ts'
import {
  DocumentationSearchToolDescription,
  GetKelvoDetailDocsToolDescription,
} from './documentation-tools.ts'
import { GetAllFeedbackListToolDescription, GetFeedbackDetailToolDescription } from './feedback-tools.ts'
import { GetAllDiskUsageToolDescription, GetCurrentAppVersionToolDescription } from './machine-tools.ts'
import { GetCurrentUserToolDescription } from './member-tools.ts'
import { makeServerTools } from './server-tools.ts'
import type { HubTool } from './tool.ts'
import {
  GetPlatformsToolDescription,
  GetVersionDetailToolDescription,
  GetVersionsToolDescription,
} from './version-tools.ts'

/** The model gets them in this order. */
export const makeHubTools = (servers: McpServers): readonly HubTool[] => [
  GetCurrentUserToolDescription,
  DocumentationSearchToolDescription,
  GetKelvoDetailDocsToolDescription,
  GetChannelsToolDescription,
  GetChannelActivityToolDescription,
  GetUnsubscribedChannelActivityToolDescription,
  GetOutdatedChannelsToolDescription,
  GetChannelDetailToolDescription,
  GetBuildSizeAnalysisToolDescription,
  GetVersionsToolDescription,
  GetVersionDetailToolDescription,
  GetBuildDetailToolDescription,
  GetDownloadedBuildToolDescription,
  GetPlatformsToolDescription,
  GetAllDiskUsageToolDescription,
  GetAllCrashIssueListToolDescription,
  GetAllCrashEventListToolDescription,
  GetCrashDetailToolDescription,
  GetAllFeedbackListToolDescription,
  GetFeedbackDetailToolDescription,
  GetCurrentAppVersionToolDescription,
  ...makeServerTools(servers),
]
