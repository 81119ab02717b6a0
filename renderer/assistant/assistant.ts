/** Members ask here, and get answers from the studio's own data. */
import { AIPopup, AnalyzeCrash } from '../page-shell/frame/places.ts'
import { fill, lazily } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { AnalyzeButton } from './analyze/analyze-button.tsx'

/** What draws answers is large, and most starts of the hub never need it. */
const AssistantTool = lazily(() => import('./assistant-tool.tsx'), 'AssistantTool')

export const assistant: PageFeature = {
  parts: [fill(AIPopup, AssistantTool), fill(AnalyzeCrash, AnalyzeButton)],
}
