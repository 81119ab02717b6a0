/**
 * The only interface between the hub and the desktop shell that draws its window. All values that are sent to a page
 * are plain JSON data.
 */
import type { Unsubscribe } from '../../shared/core/events.ts'

/** One open page of the hub. Compare pages by identity. */
export interface Page {
  readonly id: number
  send(channel: string, value: unknown): void
  /**
   * Calls the listener when the page was reloaded, crashed or was closed: its subscriptions are over. A reloaded page
   * keeps its identity, so the listener may be called several times.
   */
  onGone(listener: () => void): Unsubscribe
}

/**
 * The main process's side of the message channel. Names are full wire names. Only the hub's own top page gets through.
 */
export interface MessageChannel {
  handle(name: string, handler: (value: unknown, from: Page) => unknown): void
  provideSync(name: string, value: unknown): void
  on(name: string, listener: (value: unknown, from: Page) => void): Unsubscribe
  pages(): readonly Page[]
}

export type WindowEvent =
  | 'loaded'
  | 'crashed'
  | 'closed'
  | 'focus'
  | 'hide'
  | 'show'
  | 'minimize'
  | 'restore'
  | 'maximize'
  | 'unmaximize'

export interface WindowState {
  visible: boolean
  minimized: boolean
  maximized: boolean
  minimizable: boolean
  maximizable: boolean
}

export interface PagePoint {
  x: number
  y: number
}

export interface ContextMenuEntry {
  label: string
  /** Gets the point at which the menu was opened. */
  click(at: PagePoint): void
}

export interface ShellWindow {
  readonly page: Page
  on(event: WindowEvent, listener: () => void): Unsubscribe
  /** `decide` says whether the window closes when the user or the system asks for it. */
  onCloseRequest(decide: () => 'close' | 'keep'): Unsubscribe
  /** Loads the hub's page, or reloads it. Resolves once it has finished loading. */
  load(): Promise<void>
  show(): void
  hide(): void
  focus(): void
  minimize(): void
  maximize(): void
  unmaximize(): void
  center(): void
  /** Closes the window without asking `onCloseRequest`. */
  destroy(): void
  setSize(width: number, height: number): void
  setMinimumSize(width: number, height: number): void
  setMaximumSize(width: number, height: number): void
  setResizable(isResizable: boolean): void
  state(): WindowState
  openDevTools(at?: PagePoint): void
  /** Shows these entries at every right click in the page. */
  setContextMenu(entries: readonly ContextMenuEntry[]): void
}

export interface OpenDialogOptions {
  title?: string
  properties?: ('openFile' | 'openDirectory' | 'multiSelections')[]
  defaultPath?: string
  filters?: { name: string; extensions: string[] }[]
}

export interface SaveDialogOptions {
  defaultPath?: string
  filters?: { name: string; extensions: string[] }[]
}

export interface MessageBoxOptions {
  type?: 'info' | 'warning' | 'error'
  title?: string
  message: string
  buttons?: string[]
}

export interface NotificationOptions {
  title: string
  body?: string
  /** A picture file. Without one the notification shows the icon of the hub's executable. */
  icon?: string
  /** Stays on screen until the user dismisses it. */
  keep?: boolean
  onClick?: () => void
}

export interface TrayOptions {
  tooltip: string
  /** macOS draws this template image; elsewhere the tray shows the icon of the hub's executable. */
  macTemplate: string
  menu: { label: string; click(): void }[]
  click(): void
}

/** Request headers that the shell sets on requests whose address begins with `urlPrefix`. */
export interface HeaderRule {
  urlPrefix: string
  set: Record<string, string>
}

export interface ConfigureOptions {
  userData?: string
  /** Windows groups taskbar buttons and notifications by this id. */
  appId?: string
  logs?: string
  gpu?: boolean
  verbose?: { file: string; level: number }
}

/** What makes the hub quit: the member through the system's menu, a shutdown of the system, or an update. */
export type QuitCause = 'member' | 'system' | 'update'

/** With "wait" everything stays open until the hub calls `quit` itself. */
export type QuitAnswer = 'end' | 'wait'

/** An outside page without any access to the hub. */
export interface HiddenPage {
  evaluate(script: string): Promise<unknown>
  close(): void
}

/** A script in its own process. In the script, `process.send` and the "message" event connect it to the hub. */
export interface ScriptProcess {
  send(message: unknown): void
  onMessage(listener: (message: unknown) => void): void
  /** Calls the listener when the process has ended or could not start. */
  onEnd(listener: () => void): void
  kill(): void
}

export interface Shell {
  readonly kind: 'electron' | 'chromium' | 'memory'
  /** False in development and tests. */
  readonly isPackaged: boolean
  /** All arguments of the process, including the executable and the entry. */
  readonly args: readonly string[]
  readonly paths: {
    exe: string
    app: string
    defaultUserData: string
    /** The user's documents, pictures and so on, wherever the system keeps them. */
    personal: readonly string[]
  }

  ready(): Promise<void>
  /** Sets the folders, application id, GPU and the shell's own log. Must be called before `ready` resolves. */
  configure(options: ConfigureOptions): void
  /** False when another instance holds the lock. That instance then gets the arguments of this one. */
  lockSingleInstance(onSecondInstance: (args: string[]) => void): Promise<boolean>
  onOpenUrl(listener: (url: string) => void): Unsubscribe
  /**
   * Calls the listener before every quit, including the hub's own. An update closes the windows and ends the process
   * whatever the answer is.
   */
  onQuitRequest(listener: (cause: QuitCause) => QuitAnswer): Unsubscribe
  quit(): void
  exit(status: number): never
  /** Ends the hub and starts it again, by default with the same arguments. */
  relaunch(args?: readonly string[]): never

  readonly channel: MessageChannel
  createWindow(options: { show: boolean; background: string }): ShellWindow
  openHiddenPage(url: string): Promise<HiddenPage>
  setRequestHeaders(rules: readonly HeaderRule[]): Promise<void>

  /** For code that may hang or crash. It must not use anything from outside `source`. */
  startScript(source: string, args: readonly string[]): ScriptProcess

  openExternal(url: string): Promise<void>
  showInFolder(path: string): void
  /** Resolves with the index of the pressed button. */
  messageBox(options: MessageBoxOptions): Promise<number>
  openDialog(over: Page, options: OpenDialogOptions): Promise<string[] | undefined>
  saveDialog(over: Page, options: SaveDialogOptions): Promise<string | undefined>
  /** False when the system has no notifications. */
  notify(options: NotificationOptions): boolean
  /** Resolves with a function that removes the tray icon, or with undefined where the system has no tray. */
  tray(options: TrayOptions): Promise<Unsubscribe | undefined>

  /** Storage that the system protects for the signed-in user. Both calls reject where there is none. */
  readonly secrets: {
    protect(plain: Uint8Array): Promise<Uint8Array>
    unprotect(sealed: Uint8Array): Promise<Uint8Array>
  }
  readonly loginItem: {
    set(isOn: boolean, exe: string, args: string[]): void
    get(exe: string, args: string[]): boolean
    /**
     * Whether the login item has started this hub. Always false except on macOS, where a login item cannot pass
     * arguments.
     */
    hasStartedHub(): boolean
  }
  readonly urlScheme: {
    register(scheme: string, command?: string[]): void
    unregister(scheme: string): void
  }
}
