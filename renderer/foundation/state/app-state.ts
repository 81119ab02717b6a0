import type { User } from '../../../shared/api/users/records.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import type { SessionWithClientIdDestructured } from '../../../shared/session/session.ts'
import type { OwnWindow } from './own-window.ts'
import { StateContainer } from './state-container.ts'

/** The sign-in settings of this build. */
export interface ClientCredentials {
  namespace: string | null
  clientId: string | null
  redirectUri: URL
  loginUrl: URL
}

/** The buttons of the title bar. A button that the window does not support at the moment is undefined. */
export interface FrameState {
  onMinimize?: () => void
  onMaximize?: () => void
  onUnmaximize?: () => void
  onMinimizeToTray?: () => void
  onClose?: () => void
}

export interface AppRecord {
  selfUpdateDone: boolean
  /**
   * The session as the main process last announced it. Null while nobody is signed in, and while `isSessionKnown` is
   * false.
   */
  session: SessionWithClientIdDestructured | null
  /** False at first: an expired token is renewed at the start, which may wait for the network. */
  isSessionKnown: boolean
  /** Its roles are those in the session's namespace. */
  user: User | null
  /** The member's roles in their home namespace. */
  homeUserRoles: string[] | null
  userNotFound: boolean
  /** Why the member's record could not be read. Cleared by the next try. */
  userFailure: ExtendedFetchErrors | null
  /** True when the backend cannot be reached at all. */
  hasNoNetwork: boolean
  /** True while the member's token has expired and the sign-in service issues no new one. */
  isSignInDown: boolean
}

export interface UIRecord {
  frame: FrameState | null
  /** Set while the release banner takes some height from the sidebar. */
  channelSidebarHeight: string
  multiPurposeBannerType: 'carousel' | 'single' | null
  multiPurposeBannerRef: HTMLElement | null
}

interface GivenState {
  currentWindow: OwnWindow
  clientCredentials: ClientCredentials
}

export interface AppState extends GivenState {
  app: AppRecord
  ui: UIRecord
}

/** What every screen needs to know about the member and the window. The page has one container. */
export class AppStateContainer extends StateContainer<AppState> {
  constructor({ currentWindow, clientCredentials }: GivenState) {
    super({
      currentWindow,
      clientCredentials,
      app: {
        selfUpdateDone: false,
        session: null,
        isSessionKnown: false,
        user: null,
        homeUserRoles: null,
        userNotFound: false,
        userFailure: null,
        hasNoNetwork: false,
        isSignInDown: false,
      },
      ui: {
        frame: null,
        channelSidebarHeight: '',
        multiPurposeBannerType: null,
        multiPurposeBannerRef: null,
      },
    })
  }

  static markSelfUpdateAsDone = (container: AppStateContainer): Promise<void> =>
    changeApp(container, { selfUpdateDone: true })
}

/** Computes the new record when the change is applied, so that two changes right after each other are both kept. */
export const changeApp = (container: AppStateContainer, change: Partial<AppRecord>): Promise<void> =>
  container.setState(({ app }) => ({ app: { ...app, ...change } }))

const setterOf =
  <Field extends keyof UIRecord>(field: Field) =>
  (container: AppStateContainer, value: UIRecord[Field]): Promise<void> =>
    container.setState(({ ui }) => ({ ui: { ...ui, [field]: value } }))

export const UIStateHelper = {
  setFrameState: setterOf('frame'),
  setChannelSidebarHeight: setterOf('channelSidebarHeight'),
  setMultiPurposeBannerType: setterOf('multiPurposeBannerType'),
  setMultiPurposeBannerRef: setterOf('multiPurposeBannerRef'),
}
