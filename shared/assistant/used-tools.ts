/** Updates the list of tools that the assistant uses for an answer. */
import type { ToolUse, UsedTool } from './channels.ts'

export const startTool = (tools: readonly UsedTool[], tool: ToolUse): UsedTool[] => [
  ...tools.filter(({ isOver }) => !isOver),
  tool,
]

export const endTool = (tools: readonly UsedTool[], { id }: ToolUse): UsedTool[] =>
  tools.map((tool) => (tool.id === id ? { ...tool, isOver: true } : tool))
