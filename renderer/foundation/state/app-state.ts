import type { User } from '../../../shared/api/users/records.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import type { SessionWithClientIdDestructured } from '../../../shared/session/session.ts'
import type { OwnWindow } from './own-window.ts'
import { StateContainer } from './state-container.ts'

/** How members of this build sign in. */
export interface ClientCredentials {
  namespace: string | null
  clientId: string | null
  redirectUri: URL
  loginUrl: URL
}

/** The buttons of the title bar. One that the window cannot serve now is absent. */
export interface FrameState {
  onMinimize?: () => void
  onMaximize?: () => void
  onUnmaximize?: () => void
  onMinimizeToTray?: () => void
  onClose?: () => void
}

export interface AppRecord {
  selfUpdateDone: boolean
  /** As the main process announced it last. Null for nobody, and until it is known whether there is one. */
  session: SessionWithClientIdDestructured | null
  /** At a start, a token that has run out is renewed first, which may take until the network is back. */
  isSessionKnown: boolean
  /** With the roles that hold in the session's namespace. */
  user: User | null
  /** In the member's home namespace. */
  homeUserRoles: string[] | null
  userNotFound: boolean
  /** Why there is no record of the member yet, until it is asked for again. */
  userFailure: ExtendedFetchErrors | null
  /** The backend cannot be reached at all. */
  hasNoNetwork: boolean
}

export interface UIRecord {
  frame: FrameState | null
  /** Set while the release banner takes room from the sidebar. */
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

/** What every screen needs to know of the member and the window. The page has one. */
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

/** Two changes in one turn must both count, so each is laid over the record of its moment. */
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
