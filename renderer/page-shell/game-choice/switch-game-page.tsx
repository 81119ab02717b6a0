import clsx from 'clsx'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useLocation } from 'react-router'

import { useReadOn } from '../../foundation/backend/backend.ts'
import { isPowerUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { DirectionBackIcon, PlusIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button, SearchInput } from '../../widgets/screen/screen.ts'
import { SetupNewGameDialog } from '../frame/places.ts'
import styles from './game-choice.module.css'
import { GameListContentCard, GameListShell } from './game-list.tsx'
import { useGameListSystem } from './game-list-system.ts'
import { useChooseGame } from './selected-game.ts'
import { useSwitchGameContext } from './switch-game.ts'

/** Covers the open game until the member chooses another one or goes back. */
export function SwitchGamePage() {
  const { user, namespace } = useMember()
  const { setIsSwitchGameOpen } = useSwitchGameContext()
  const games = useGameListSystem({ namespace, sortBy: 'name:asc' })
  const chooseGame = useChooseGame()
  const [sought, setSought] = useState('')
  const [isNewGameOpen, setIsNewGameOpen] = useState(false)
  const page = useRef<HTMLElement>(null)
  // The button that opened this page is gone, so the page takes the focus. The search field takes it once there are
  // games.
  useEffect(() => {
    if (!page.current?.contains(document.activeElement)) page.current?.focus()
  }, [])
  const close = () => setIsSwitchGameOpen(false)
  useCloseOnLeaving(close)

  const rows = games.rows.filter(({ name }) => name.toLowerCase().includes(sought.toLowerCase()))
  const isReadingOn = useReadOn(games, sought !== '')
  const isNotFound = rows.length === 0 && sought !== '' && !isReadingOn && !games.error
  return (
    <main ref={page} tabIndex={-1} className={clsx(styles.overlay, styles.page)}>
      <Button
        buttonVariant="text"
        className={styles.back}
        icon={<DirectionBackIcon size={16} className={styles.backIcon} />}
        onClick={close}
      >
        {t('Game.GameList.back')}
      </Button>
      <div className={styles.column}>
        {(rows.length > 0 || sought !== '') && (
          <header className={styles.header}>
            <SearchInput
              autoFocus
              placeholder={t('Game.GameList.searchPlaceholder')}
              value={sought}
              onChange={({ target }) => setSought(target.value)}
              onClearSearch={() => setSought('')}
            />
            <div className={clsx('hollowArea', styles.heading)}>
              <h1>{t('Game.GameList.allGames')}</h1>
              {isPowerUser(user.roles) && (
                <Button
                  buttonSize="small"
                  icon={<PlusIcon size={14} />}
                  onClick={() => setIsNewGameOpen(true)}
                >
                  {t('Game.GameList.newGame')}
                </Button>
              )}
            </div>
          </header>
        )}
        {isNotFound ? (
          <p className={styles.notFound}>{t('Game.GameList.notFoundMessage')}</p>
        ) : (
          <GameListShell sought={sought}>
            <GameListContentCard
              list={{ ...games, rows, isFetching: games.isFetching || isReadingOn }}
              chooseGame={(game) => void chooseGame(game)}
            />
          </GameListShell>
        )}
      </div>
      {isNewGameOpen && <SetupNewGameDialog namespace={namespace} onClose={() => setIsNewGameOpen(false)} />}
    </main>
  )
}

/** Closes the page when another address opens, by the choice of a game or by a notification, for example. */
function useCloseOnLeaving(close: () => void) {
  const { pathname } = useLocation()
  const [openedAt] = useState(pathname)
  const leave = useEffectEvent(close)
  useEffect(() => {
    if (pathname !== openedAt) leave()
  }, [pathname, openedAt])
}
