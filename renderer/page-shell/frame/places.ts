/** Places in the frame that other features fill. A place stays empty if no feature fills it. */
import type { GameKey } from '../../foundation/backend/backend.ts'
import type { User } from '../../../shared/api/users/records.ts'
import { place } from '../page-feature.tsx'

interface Closable {
  onClose(): void
}

// The tools of the top bar, from left to right
export const AIPopup = place<GameKey & { user: User }>()
export const LaunchArgumentsDialog = place<GameKey & Closable>()
export const NotificationPanel = place<GameKey & { userId: string }>()
export const HelpMenuWidget = place()
export const SettingModal = place<Closable>()

// The rail at the window's left edge, with the member's studios or without them
export const NamespacesSidebar = place()
export const NamespacesNoKelvoConnectSidebar = place()

// Between the top bar and the page
export const AnnouncementBanners = place()
export const SetupWizardBanner = place<{ namespace: string; user: User }>()

/** The channels that the member follows, below the menu of the game. */
export const ChannelSidebar = place<GameKey>()

/** Welcomes new members and offers them the tour. */
export const OnboardingPage = place<{ namespace: string; user: User }>()

/** The dialog that sets up a new game. Lists of games open it. */
export const SetupNewGameDialog = place<{ namespace: string } & Closable>()

/** The tour's bubble. It explains the control that it points at, and has the button for the next step. */
export const TourBubble = place()

/** For the help menu: starts the tour of the open game. */
export const TakeTourButton = place<Closable>()

/** For the help menu: sets up a game, or continues a set-up that is half done. */
export const SetUpYourGameButton = place<{ namespace: string } & Closable>()

interface CrashToAnalyze {
  issueId: string
  /** The crash's own error message. */
  message: string
  /**
   * Called on click to find the crash event. When there is none, it shows the reason to the member and returns null.
   */
  find(): Promise<{ versionId: string; eventId: string } | null>
}

/**
 * A button that lets the assistant analyze a crash. Tables leave out its column if the member lacks the feature flag
 * `kelvo_ai_assistant` or no feature fills this place.
 */
export const AnalyzeCrash = place<CrashToAnalyze>()
