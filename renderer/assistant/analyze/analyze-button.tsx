import type { ComponentProps } from 'react'

import { useAIAssistantUIState, useTask } from '../../foundation/hooks/hooks.ts'
import { AIRendererIPC } from '../../foundation/proxies/proxies.ts'
import { AiAppsIcon } from '../../icons/core/core-icons.ts'
import type { AnalyzeCrash } from '../../page-shell/frame/places.ts'
import { t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import { buildCrashAnalysisPrompt } from './crash-prompt.ts'

const main = AIRendererIPC.common

/** Opens the assistant and asks it to analyse one crash. */
export function AnalyzeButton({ issueId, message, find }: ComponentProps<typeof AnalyzeCrash>) {
  const { uiState, updateUIState } = useAIAssistantUIState()
  const { isBusy, run } = useTask()
  const isAnswering = uiState.isThinking || uiState.isStreaming

  async function analyze(): Promise<void> {
    const toolNames = await main.getAvailableToolNames()
    const event = await find()
    if (!event) return
    const crash = {
      gameVersionId: event.versionId,
      issueId,
      crashId: event.eventId,
      exceptionMessage: message,
    }
    updateUIState({ isOpen: true })
    await main.forceSendAIMessage({ message: buildCrashAnalysisPrompt(crash, toolNames) })
  }
  return (
    <Button
      buttonSize="small"
      buttonVariant="secondary"
      icon={<AiAppsIcon size={14} />}
      disabled={isAnswering || isBusy}
      onClick={() => run(analyze)}
    >
      {isAnswering || isBusy
        ? t('crash.analyzingButton', { defaultValue: 'Analyzing...' })
        : t('crash.analyzeButton', { defaultValue: 'Analyze' })}
    </Button>
  )
}
