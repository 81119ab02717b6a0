/** The assistant, which answers members' questions with the studio's own data. */
import { AIPopup, AnalyzeCrash } from '../page-shell/frame/places.ts'
import { fill } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { AnalyzeButton } from './analyze/analyze-button.tsx'
import { AssistantTool } from './assistant-tool.tsx'

export const assistant: PageFeature = {
  parts: [fill(AIPopup, AssistantTool), fill(AnalyzeCrash, AnalyzeButton)],
}
