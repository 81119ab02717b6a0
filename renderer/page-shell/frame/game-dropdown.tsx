import { useState } from 'react'
import type { MouseEvent } from 'react'

import type { Game } from '../../../shared/api/games/records.ts'
import { debounce } from '../../foundation/helpers/helpers.ts'
import { isAdminUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { CheckIcon, EmptyDataIcon } from '../../icons/app/app-icons.ts'
import { ChevronIcon, GameIcon, PlusIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  DropdownItem,
  EndOfList,
  Note,
  SearchInput,
  Text,
  getCommonFetchErrorMessage,
} from '../../widgets/screen/screen.ts'
import { useGameListSystem } from '../game-choice/game-list-system.ts'
import { useChooseGame, useRenewGame } from '../game-choice/selected-game.ts'
import { useSwitchGameContext } from '../game-choice/switch-game.ts'
import styles from './navigation-bar.module.css'

/**
 * Chooses on mouse down, without waiting for the button to be released. A click with `detail` 0 comes from the
 * keyboard.
 */
const atOnce = (choose: () => void) => ({
  onMouseDown: ({ button }: MouseEvent) => {
    if (button === 0) choose()
  },
  onClick: ({ detail }: MouseEvent) => {
    if (detail === 0) choose()
  },
})

/** Always opens with the first page of all games. */
export function GameDropdown({ game, onNewGame }: { game: Game; onNewGame(): void }) {
  const { user, namespace } = useMember()
  const { setIsSwitchGameOpen } = useSwitchGameContext()
  const [text, setText] = useState('')
  const [gameName, setGameName] = useState('')
  const [searchLater] = useState(() => debounce(setGameName))
  const games = useGameListSystem({ namespace, sortBy: 'name:asc', ...(gameName && { gameName }) })

  function search(sought: string) {
    setText(sought)
    searchLater(sought)
  }
  return (
    <>
      <SearchInput
        autoFocus
        placeholder={t('navigationBarDropdown.gameList.searchPlaceholder')}
        value={text}
        onChange={({ target }) => search(target.value)}
        onClearSearch={() => search('')}
      />
      <div className={styles.heading}>
        <h2>
          <button type="button" className={styles.allGames} onClick={() => setIsSwitchGameOpen(true)}>
            {t('navigationBarDropdown.gameList.allGames')}
            <ChevronIcon iconDirection="right" size={14} useDefaultColor={false} />
          </button>
        </h2>
        {isAdminUser(user.roles) && (
          <Button
            buttonVariant="secondary"
            buttonSize="small"
            icon={<PlusIcon size={14} />}
            clickData={CLICK_DATA_EVENTS.GAME_SETUP_NEW_GAME}
            onClick={onNewGame}
          >
            {t('navigationBarDropdown.gameList.newGame')}
          </Button>
        )}
      </div>
      <GameRows games={games} current={game} />
    </>
  )
}

interface GameRowsProps {
  games: ReturnType<typeof useGameListSystem>
  current: Game
}

function GameRows({ games, current }: GameRowsProps) {
  const chooseGame = useChooseGame()
  useRenewGame(games.rows.find(({ id }) => id === current.id))
  const isEmpty = games.rows.length === 0 && !games.isFetching && !games.error
  return (
    <div className={styles.games}>
      {games.rows.map((other) => (
        <DropdownItem key={other.id} className={styles.game} {...atOnce(() => void chooseGame(other))}>
          <GameIcon size={16} />
          <Text className={styles.name}>{other.name}</Text>
          {other.id === current.id && <CheckIcon size={16} />}
        </DropdownItem>
      ))}
      {games.error ? (
        <div className={styles.failure}>
          <Note type="error">
            {getCommonFetchErrorMessage(games.error.error, 'Game')}{' '}
            <Button buttonVariant="link" buttonSize="small" onClick={games.fetchNext}>
              {t('navigationBarDropdown.gameList.retry')}
            </Button>
          </Note>
        </div>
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
  )
}
