import clsx from 'clsx'
import type { ReactNode } from 'react'
import { useLocation } from 'react-router'

import type { GameKey } from '../../foundation/backend/backend.ts'
import { useAIAssistantUIState } from '../../foundation/hooks/hooks.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_ATTRIBUTE, CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { SettingIcon } from '../../icons/app/app-icons.ts'
import { TerminalIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { ActionBar } from '../../widgets/screen/screen.ts'
import { useSelectedGame } from '../game-choice/selected-game.ts'
import { useSwitchGameContext } from '../game-choice/switch-game.ts'
import { Wordmark } from '../wordmark.tsx'
import { NavigationBar } from './navigation-bar.tsx'
import { useOpenedDialog } from './opened-dialog.ts'
import { AIPopup, HelpMenuWidget, LaunchArgumentsDialog, NotificationPanel, SettingModal } from './places.ts'
import styles from './top-bar.module.css'

interface TopBarProps {
  hideNavbar?: boolean
  isHideHelpMenu?: boolean
  isHideActionBar?: boolean
  isHideNotificationBar?: boolean
  isHideAIMenu?: boolean
}

/** Shows the open game and the tools that all its pages share. Members drag the window by it. */
export function TopBar(props: TopBarProps) {
  const { namespace } = useMember()
  const { pathname } = useLocation()
  const { isSwitchGameOpen, isSelectFirstGameOpen } = useSwitchGameContext()
  const { game } = useSelectedGame()

  const isEmptyNamespace = pathname === menus.emptyNamespace
  const isGameList = pathname === menus.games || isSwitchGameOpen
  const isNavbarShown =
    game && !isGameList && !isEmptyNamespace && !isSelectFirstGameOpen && !props.hideNavbar
  const openGame = game && !isEmptyNamespace && { namespace, gameId: game.id }

  return (
    <header className={styles.topBar}>
      {isNavbarShown ? <NavigationBar game={game} /> : <ProductName isAlone={props.hideNavbar} />}
      <div className={styles.tools}>
        {openGame && (
          <GameTools
            openGame={openGame}
            isAssistantShown={!props.isHideAIMenu}
            isNotificationShown={!props.isHideNotificationBar}
            help={!props.isHideHelpMenu && <HelpMenuWidget />}
          />
        )}
        {!openGame && !props.isHideHelpMenu && !isEmptyNamespace && <HelpMenuWidget />}
      </div>
      {!props.isHideActionBar && <ActionBar className={styles.actionBar} />}
    </header>
  )
}

/** The sign is left out beside the rail, which shows it already. */
const ProductName = ({ isAlone = false }) =>
  isAlone ? (
    <Wordmark className={clsx(styles.name, styles.wordmark)} />
  ) : (
    <span role="img" aria-label="Kelvo Logo" className={styles.name}>
      Kelvo
    </span>
  )

interface GameToolsProps {
  openGame: GameKey
  isAssistantShown: boolean
  isNotificationShown: boolean
  /** Passed in because the help menu is also shown while no game is open. */
  help: ReactNode
}

function GameTools({ openGame, isAssistantShown, isNotificationShown, help }: GameToolsProps) {
  const { user } = useMember()
  const { updateUIState } = useAIAssistantUIState()
  const [opened, setOpened] = useOpenedDialog()
  const launchArguments = t('topbar.launchArguments')
  const close = () => setOpened(null)
  const open = (dialog: typeof opened) => {
    setOpened(dialog)
    updateUIState({ isOpen: false })
  }
  return (
    <>
      {isAssistantShown && <AIPopup {...openGame} user={user} />}
      <BarTool
        title={launchArguments}
        icon={<TerminalIcon size={16} />}
        isPressed={opened === 'arguments'}
        clickData={CLICK_DATA_EVENTS.GAME_LAUNCH_ARGUMENTS}
        onClick={() => open('arguments')}
      >
        {launchArguments}
      </BarTool>
      {isNotificationShown && <NotificationPanel {...openGame} userId={user.userId} />}
      {help}
      <BarTool
        title={t('topbar.applicationSetting')}
        icon={<SettingIcon size={16} />}
        isPressed={opened === 'settings'}
        clickData={CLICK_DATA_EVENTS.GAME_APPLICATION_SETTINGS}
        onClick={() => open('settings')}
      />
      {opened === 'arguments' && <LaunchArgumentsDialog {...openGame} onClose={close} />}
      {opened === 'settings' && <SettingModal onClose={close} />}
    </>
  )
}

interface BarToolProps {
  title: string
  /** The name for screen readers, if it differs from the title. */
  name?: string
  icon: ReactNode
  isPressed: boolean
  clickData?: string
  onClick(): void
  /** Hidden in narrow windows if it is a plain text. */
  children?: ReactNode
}

/** A button of the top bar. It stays pressed while its panel is open. */
export const BarTool = ({
  title,
  name = title,
  icon,
  isPressed,
  clickData,
  onClick,
  children,
}: BarToolProps) => (
  <button
    type="button"
    title={title}
    aria-label={name}
    aria-expanded={isPressed}
    className={clsx(styles.tool, isPressed && styles.pressed)}
    onClick={onClick}
    {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}
  >
    {icon}
    {typeof children === 'string' ? <span className={styles.toolName}>{children}</span> : children}
  </button>
)
