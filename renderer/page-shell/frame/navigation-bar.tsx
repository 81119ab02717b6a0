import clsx from 'clsx'
import { useRef, useState } from 'react'

import type { Game } from '../../../shared/api/games/records.ts'
import { analyticEvent } from '../../foundation/analytics/analytics.ts'
import { useAIAssistantUIState } from '../../foundation/hooks/hooks.ts'
import { useMember } from '../../foundation/state/state.ts'
import { ONBOARDING_TOUR_STEPS } from '../../foundation/tour/tour.ts'
import { useTourSpot } from '../../foundation/tour/tour-spot.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { ArrowDownIcon, GameIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Popup, Text } from '../../widgets/screen/screen.ts'
import { GameDropdown } from './game-dropdown.tsx'
import styles from './navigation-bar.module.css'
import { SetupNewGameDialog } from './places.ts'

/** Shows the open game. A click on it lists the others. */
export function NavigationBar({ game }: { game: Game }) {
  const { namespace } = useMember()
  const { updateUIState } = useAIAssistantUIState()
  const [isOpen, setIsOpen] = useState(false)
  const [isNewGameOpen, setIsNewGameOpen] = useState(false)
  const toggle = useRef<HTMLButtonElement>(null)
  const spot = useTourSpot(ONBOARDING_TOUR_STEPS.GAME_SWITCHER)

  function open() {
    setIsOpen(!isOpen)
    analyticEvent.onGlobalClickButton(CLICK_DATA_EVENTS.GAME_MENU)
    updateUIState({ isOpen: false })
  }
  return (
    <nav ref={spot.ref} aria-label="Game" className={clsx(styles.bar, spot.className)}>
      <button
        ref={toggle}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        className={styles.picker}
        onClick={open}
      >
        <GameIcon size={16} />
        <Text className={styles.name}>{game.name}</Text>
        <ArrowDownIcon size={14} isUseDefaultColor={false} />
      </button>
      {isOpen && (
        <Popup
          name={t('navigationBarDropdown.gameList.allGames')}
          anchor={toggle}
          className={styles.dropdown}
          onClose={() => setIsOpen(false)}
        >
          <GameDropdown
            game={game}
            onNewGame={() => {
              setIsNewGameOpen(true)
              setIsOpen(false)
            }}
          />
        </Popup>
      )}
      {isNewGameOpen && <SetupNewGameDialog namespace={namespace} onClose={() => setIsNewGameOpen(false)} />}
    </nav>
  )
}
