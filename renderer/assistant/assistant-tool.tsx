import { Activity, useState } from 'react'
import { matchPath, useLocation } from 'react-router'

import { useAIAssistantUIState, useDidUpdate } from '../foundation/hooks/hooks.ts'
import { useAIAssistantContext } from '../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { gameChannelPath, versionPath } from '../foundation/vocabulary/hub-routes.ts'
import { AiAppsIcon } from '../icons/core/core-icons.ts'
import type { OpenGame } from '../page-shell/frame/places.ts'
import { BarTool } from '../page-shell/frame/top-bar.tsx'
import { lazily, WhenLoaded } from '../page-shell/page-feature.tsx'
import { t } from '../texts/texts.ts'
import { useConversation } from './conversation/use-conversation.ts'

/** What draws answers is large, and many members never open it. */
const Panel = lazily(() => import('./panel/panel.tsx'), 'Panel')

/** Each studio has its own conversation: with another key nothing of the last one stays on screen. */
export const AssistantTool = (game: OpenGame) => <ToolOfStudio key={game.namespace} {...game} />

/** The button in the top bar, and the panel that it opens. */
function ToolOfStudio({ namespace, gameId }: OpenGame) {
  const { uiState, updateUIState } = useAIAssistantUIState()
  const { isOpen } = uiState
  const context = useViewContext()
  const { conversation, ask, clear, vote } = useConversation({ gameId, context })
  // A closed panel keeps what the member was writing.
  const [wasOpen, setWasOpen] = useState(isOpen)
  if (isOpen && !wasOpen) setWasOpen(true)
  const title = t('aiPopup.assistant.title')
  return (
    <>
      <BarTool
        title={title}
        icon={<AiAppsIcon size={16} />}
        isPressed={isOpen}
        clickData={CLICK_DATA_EVENTS.AI_MENU}
        onClick={() => updateUIState({ isOpen: !isOpen })}
      >
        {title}
      </BarTool>
      {wasOpen && (
        <Activity mode={isOpen ? 'visible' : 'hidden'}>
          <WhenLoaded>
            <Panel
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

/** These pages say by themselves what the member looks at. */
const TELLING_PAGES = [
  gameChannelPath.distribution,
  gameChannelPath.playtest,
  gameChannelPath.distributionArchived,
  gameChannelPath.playtestArchived,
  `${versionPath}/*`,
]

/** What the member looks at, until they go on to a page that has nothing to say of it. */
function useViewContext() {
  const { context, setContext } = useAIAssistantContext()
  const { pathname } = useLocation()
  useDidUpdate(() => {
    if (!TELLING_PAGES.some((page) => matchPath(page, pathname))) setContext(null)
  }, [pathname, setContext])
  return context
}
