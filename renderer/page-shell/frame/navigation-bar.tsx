import clsx from 'clsx'
import { useRef, useState } from 'react'

import type { Game } from '../../../shared/api/games/records.ts'
import { analyticEvent } from '../../foundation/analytics/analytics.ts'
import { debounce } from '../../foundation/helpers/helpers.ts'
import { useAIAssistantUIState } from '../../foundation/hooks/hooks.ts'
import { isAdminUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { ONBOARDING_TOUR_STEPS } from '../../foundation/tour/tour.ts'
import { useTourSpot } from '../../foundation/tour/tour-spot.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { CheckIcon, EmptyDataIcon } from '../../icons/app/app-icons.ts'
import { ArrowDownIcon, GameIcon, PlusIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { DropdownItem } from '../../widgets/app/dropdown-menu.tsx'
import { EndOfList } from '../../widgets/app/end-of-list.tsx'
import { SearchInput } from '../../widgets/app/search-input.tsx'
import { Button } from '../../widgets/corelib/button.tsx'
import { CommonError } from '../../widgets/corelib/common-error.tsx'
import { Popup } from '../../widgets/corelib/popup.tsx'
import { Text } from '../../widgets/corelib/text.tsx'
import { useGameListSystem } from '../game-choice/game-list-system.ts'
import { useChooseGame } from '../game-choice/selected-game.ts'
import styles from './navigation-bar.module.css'
import { SetupNewGameDialog } from './places.ts'

/** The open game, and behind it all others. */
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
    <nav ref={spot.ref} className={clsx(styles.bar, spot.className)}>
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
        <Popup anchor={toggle} className={styles.dropdown} onClose={() => setIsOpen(false)}>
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

/** Opens with the first page of all games each time. */
function GameDropdown({ game, onNewGame }: { game: Game; onNewGame(): void }) {
  const { user, namespace } = useMember()
  const [text, setText] = useState('')
  const [gameName, setGameName] = useState('')
  const [searchLater] = useState(() => debounce(setGameName))
  const games = useGameListSystem({ namespace, sortBy: 'name:asc', ...(gameName && { gameName }) })
  const chooseGame = useChooseGame()
  const isEmpty = games.rows.length === 0 && !games.isFetching && !games.error

  function search(sought: string) {
    setText(sought)
    searchLater(sought)
  }
  return (
    <>
      <SearchInput
        placeholder={t('navigationBarDropdown.gameList.searchPlaceholder')}
        value={text}
        onChange={search}
      />
      <div className={styles.heading}>
        <h2>{t('navigationBarDropdown.gameList.allGames')}</h2>
        {isAdminUser(user.roles) && (
          <Button
            buttonVariant="secondary"
            buttonSize="small"
            icon={<PlusIcon size={14} />}
            onClick={onNewGame}
          >
            {t('navigationBarDropdown.gameList.newGame')}
          </Button>
        )}
      </div>
      <div className={styles.games}>
        {games.rows.map((other) => (
          <DropdownItem key={other.id} className={styles.game} onClick={() => void chooseGame(other)}>
            <GameIcon size={16} />
            <Text className={styles.name}>{other.name}</Text>
            {other.id === game.id && <CheckIcon size={16} />}
          </DropdownItem>
        ))}
        {games.error ? (
          <CommonError
            onlyMessage
            className={styles.failure}
            error={games.error.error}
            label="Game"
            handler={
              <Button buttonVariant="link" buttonSize="small" onClick={games.fetchNext}>
                {t('navigationBarDropdown.gameList.retry')}
              </Button>
            }
          />
        ) : (
          <EndOfList list={{ ...games, hasNext: games.hasNext || games.isFetching }} />
        )}
        {isEmpty && (
          <div className={styles.empty}>
            <EmptyDataIcon />
            {t('navigationBarDropdown.noGameAvailable')}
          </div>
        )}
      </div>
    </>
  )
}
