/** What other features draw in the frame. Each stays empty until its feature is there. */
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

// The rail at the window's left edge: with the member's studios, or without them
export const NamespacesSidebar = place()
export const NamespacesNoKelvoConnectSidebar = place()

// Between the top bar and the page
export const AnnouncementBanners = place()
export const SetupWizardBanner = place<{ namespace: string; user: User }>()

/** The channels that the member follows, below the menu of the game. */
export const ChannelSidebar = place<GameKey>()

/** Welcomes new members, and leads them around. */
export const OnboardingPage = place<{ namespace: string; user: User }>()

/** Sets up a new game, from wherever a list of games offers it. */
export const SetupNewGameDialog = place<{ namespace: string } & Closable>()

/** The bubble that tells what the tour points at, and leads to the next step. */
export const TourBubble = place()

/** In the help menu: leads the member around the open game. */
export const TakeTourButton = place<Closable>()

/** In the help menu: begins to set up a game, or goes on with one that is half done. */
export const SetUpYourGameButton = place<{ namespace: string } & Closable>()

interface CrashToAnalyze {
  issueId: string
  /** What the crash has said of itself. */
  message: string
  /** Finds the crash event on click. Tells the member why and returns null when there is none. */
  find(): Promise<{ versionId: string; eventId: string } | null>
}

/**
 * Has the assistant look into a crash. It is for members with the switch `kelvo_ai_assistant`: a table has no column
 * for it without them, nor while the place is empty.
 */
export const AnalyzeCrash = place<CrashToAnalyze>()
