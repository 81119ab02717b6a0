/*
 * Provides the help button in the top bar with the panel it opens. Two sources decide whether the
 * panel is open, the member's own click and the current tour step, and only the click is stored
 * here. The panel gets `onClose` and hands it to the entries that should close the menu. While a
 * game is being chosen, the tour bubble and the entries that concern a game are left out.
 */
import clsx from 'clsx'
import { useEffect, useRef, useState } from 'react'
import { useLocation } from 'react-router'

import { analyticEvent } from '../foundation/analytics/analytics.ts'
import { useAIAssistantUIState } from '../foundation/hooks/hooks.ts'
import { isPowerUser } from '../foundation/roles/roles.ts'
import { useMember } from '../foundation/state/state.ts'
import { useTourSpot } from '../foundation/tour/tour-spot.ts'
import { useOnboardingTourStep } from '../foundation/tour/tour.ts'
import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { menus } from '../foundation/vocabulary/hub-routes.ts'
import { CloseIcon } from '../icons/app/app-icons.ts'
import { HelpIcon, OpenTabIcon } from '../icons/core/core-icons.ts'
import { SetUpYourGameButton, TakeTourButton, TourBubble } from '../page-shell/frame/places.ts'
import { BarTool } from '../page-shell/frame/top-bar.tsx'
import { useSwitchGameContext } from '../page-shell/game-choice/game-choice.ts'
import { t } from '../texts/texts.ts'
import { Popup } from '../widgets/screen/screen.ts'
import { DocumentationLinks, roadmapAddress, supportAddress } from './documentation.ts'
import { HelpMenuEntry as Entry } from './help-menu-entry.tsx'
import styles from './help.module.css'

/** The last step of the tour keeps this menu open. It closes with the tour, unless the member had opened it. */
export function HelpMenu() {
  const [isOpened, setIsOpened] = useState(false)
  const { currentTourStep, currentTourNumber } = useOnboardingTourStep()
  const { updateUIState } = useAIAssistantUIState()
  const isChoosingGame = useIsChoosingGame()
  // Refers to the span around the tool, not to the button itself. It anchors the popup and is also
  // where the effect looks for the button to focus.
  const button = useRef<HTMLSpanElement>(null)
  const isTourHere = currentTourStep === 'HELP_MENU'
  // Derived, not stored, so the tour never has to undo anything. If `isOpened` is false, the menu
  // opens with the step and closes after it; if it is true, the menu remains.
  const isOpen = isOpened || isTourHere
  // Clears only the member's own choice, so during the tour step the menu stays open.
  const close = () => setIsOpened(false)
  useEffect(() => {
    // The focus is in the tour's bubble, which disappears with this step, so move it to the button.
    const place = button.current
    // The work is in the cleanup, which runs when the step ends or the component unmounts. `place`
    // was read while the step began, because the ref may already be empty by then.
    return isTourHere ? () => place?.querySelector('button')?.focus() : undefined
  }, [isTourHere])
  return (
    <>
      <span ref={button} className={clsx(styles.button, isTourHere && styles.held)}>
        <BarTool
          title={t('topbar.help')}
          icon={<HelpIcon size={18} />}
          clickData={CLICK_DATA_EVENTS.GENERAL_HELP_AND_SUPPORT}
          isPressed={isOpen}
          onClick={() => {
            setIsOpened(!isOpened)
            // Closes the assistant on every press, whether the menu is opening or closing.
            updateUIState({ isOpen: false })
          }}
        />
      </span>
      {isOpen && (
        <Popup name={t('topbar.help')} anchor={button} className={styles.place} onClose={close}>
          <HelpMenuPanel isChoosingGame={isChoosingGame} onClose={close} />
        </Popup>
      )}
      {currentTourNumber > 0 && !isChoosingGame && <TourBubble />}
    </>
  )
}

/**
 * True on the games page itself, compared as a whole path so that a longer path below it does not
 * count, and also while the game switcher is open over another page.
 */
function useIsChoosingGame(): boolean {
  const { pathname } = useLocation()
  const { isSwitchGameOpen } = useSwitchGameContext()
  return pathname === menus.games || isSwitchGameOpen
}

/**
 * The spot has the same name, `HELP_MENU`, as the step that `HelpMenu` compares with, so the two
 * must change together. Setting up a game needs both a chosen game and a power user. The roadmap
 * entry disappears when its address is empty, and the guides have already been filtered in the
 * same way.
 */
function HelpMenuPanel({ isChoosingGame, onClose }: { isChoosingGame: boolean; onClose(): void }) {
  const { user, namespace } = useMember()
  const spot = useTourSpot<HTMLDivElement>('HELP_MENU')
  return (
    <div ref={spot.ref} className={clsx(styles.panel, spot.className)}>
      <div className={styles.head}>
        <h2>{t('AppComponent.sidebar.helpMenu.title')}</h2>
        <button type="button" title={t('common.close')} onClick={onClose}>
          <CloseIcon size={16} />
        </button>
      </div>
      <div className={styles.entries}>
        {!isChoosingGame && <TakeTourButton onClose={onClose} />}
        {!isChoosingGame && isPowerUser(user.roles) && (
          <SetUpYourGameButton namespace={namespace} onClose={onClose} />
        )}
        {roadmapAddress && (
          <Entry
            icon={<OpenTabIcon size={14} />}
            onClick={() => {
              window.open(roadmapAddress)
              onClose()
            }}
          >
            {t('AppComponent.sidebar.helpMenu.kelvoProductRoadmap')}
          </Entry>
        )}
        <div role="separator" />
        <h3 className="menuHeading">{t('AppComponent.sidebar.helpMenu.otherTxt')}</h3>
        {DocumentationLinks.map(({ title, address }) => (
          <Entry
            key={address}
            icon={<OpenTabIcon size={14} />}
            onClick={() => {
              // Records the title, not the address. Unlike the roadmap entry, a guide does not
              // call `onClose`, so several can be opened in a row.
              analyticEvent.onClickButton(`click "${title}"`)
              window.open(address)
            }}
          >
            {title}
          </Entry>
        ))}
      </div>
      <footer className={styles.foot}>
        If you have any questions, please contact us on{' '}
        <a href={`mailto:${supportAddress}`} target="_blank">
          {supportAddress}
        </a>
      </footer>
    </div>
  )
}
