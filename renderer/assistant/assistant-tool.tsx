import { Activity, useEffect, useState } from 'react'
import { matchPath, useLocation } from 'react-router'

import type { GameKey } from '../foundation/backend/backend.ts'
import { useAIAssistantUIState, useDidUpdate } from '../foundation/hooks/hooks.ts'
import { ToastNotificationSuite } from '../foundation/overlay/overlay.ts'
import { useAIAssistantContext } from '../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { gameChannelPath, versionPath } from '../foundation/vocabulary/hub-routes.ts'
import { AiAppsIcon } from '../icons/core/core-icons.ts'
import { BarTool } from '../page-shell/frame/top-bar.tsx'
import { lazily, WhenLoaded } from '../page-shell/page-feature.tsx'
import { t } from '../texts/texts.ts'
import { Counter } from '../widgets/screen/screen.ts'
import { useConversation } from './conversation/use-conversation.ts'

/** Loaded late, because the markdown renderer is large and many members never open the panel. */
const AIPanel = lazily(() => import('./panel/panel.tsx'), 'AIPanel')

/** Each studio has its own conversation. The key resets everything when the studio changes. */
export const AssistantTool = (game: GameKey) => <ToolOfStudio key={game.namespace} {...game} />

/** The button in the top bar, and the panel that it opens. */
function ToolOfStudio({ namespace, gameId }: GameKey) {
  const { uiState, updateUIState } = useAIAssistantUIState()
  const { isOpen } = uiState
  const context = useViewContext()
  const { conversation, ask, clear, vote } = useConversation({ gameId, context })
  const isQuestionHidden = useHiddenQuestion(conversation.answer?.question?.id, isOpen)
  // Once opened, the panel is only hidden, so that a half-written question survives.
  const [wasOpen, setWasOpen] = useState(isOpen)
  if (isOpen && !wasOpen) setWasOpen(true)
  const title = t('aiPopup.assistant.title')
  return (
    <>
      <BarTool
        title={isQuestionHidden ? 'The AI Assistant has a question for you' : title}
        name={title}
        icon={
          <>
            <AiAppsIcon size={16} />
            <Counter count={isQuestionHidden ? 1 : 0} />
          </>
        }
        isPressed={isOpen}
        clickData={CLICK_DATA_EVENTS.AI_MENU}
        onClick={() => updateUIState({ isOpen: !isOpen })}
      >
        {title}
      </BarTool>
      {wasOpen && (
        <Activity mode={isOpen ? 'visible' : 'hidden'}>
          <WhenLoaded>
            <AIPanel
              game={{ namespace, gameId }}
              conversation={conversation}
              onAsk={ask}
              onClear={clear}
              onVote={vote}
            />
          </WhenLoaded>
        </Activity>
      )}
    </>
  )
}

/**
 * Tells the member while the assistant has a question behind its closed panel, and returns whether it has. The panel
 * doesn't open by itself, because that would take the focus from what they are typing.
 */
function useHiddenQuestion(id: string | undefined, isOpen: boolean): boolean {
  const toasts = ToastNotificationSuite.use()
  const isHidden = id !== undefined && !isOpen
  useEffect(() => {
    if (!isHidden) return undefined
    const content = 'The AI Assistant has a question for you. Open it to answer.'
    const timeOut = ToastNotificationSuite.getDefaultTimeoutByTextLength(content.length)
    // Removed when the panel opens, where it would cover the question.
    return toasts?.add({ content, type: ToastNotificationSuite.Type.normal, enableCloseIcon: true, timeOut })
  }, [toasts, isHidden, id])
  return isHidden
}

/** These pages set the context themselves. */
const PAGES_WITH_OWN_CONTEXT = [
  gameChannelPath.distribution,
  gameChannelPath.playtest,
  gameChannelPath.distributionArchived,
  gameChannelPath.playtestArchived,
  `${versionPath}/*`,
]

/** What the member is viewing. Cleared when they open a page that sets no context. */
function useViewContext() {
  const { context, setContext } = useAIAssistantContext()
  const { pathname } = useLocation()
  useDidUpdate(() => {
    if (!PAGES_WITH_OWN_CONTEXT.some((page) => matchPath(page, pathname))) setContext(null)
  }, [pathname, setContext])
  return context
}
