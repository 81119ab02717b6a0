import { homedir } from 'node:os'
import { join } from 'node:path'
import type { ConnectOverCDPTransport } from 'playwright-core'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { makeDevelopmentSecrets } from '../common/development-secrets.ts'
import { type Lifetime, makeLifetime } from '../common/lifetime.ts'
import { makeMessageDesk } from '../common/message-channel.ts'
import { makeRecorder, type Recorder } from '../common/recorder.ts'
import { makeStandIns, noAnswers, type ScriptedAnswers } from '../common/stand-ins.ts'
import type { HeaderRule, Shell } from '../shell.ts'
import { type ChromiumWindow, openChromiumWindow } from './chromium-window.ts'
import { findBrowser } from './find-browser.ts'
import { openHiddenPage } from './hidden-page.ts'
import { takeInstanceLock } from './instance-lock.ts'
import { launchBrowser } from './launch.ts'
import { playwrightTransport } from './playwright-transport.ts'
import { makeSystemCommands } from './system-commands.ts'

export interface ChromiumShellOptions {
  /** The built page, with its index.html. */
  pageDir: string
  args?: readonly string[]
  browser?: string
  /** Without a display there is no choice. */
  headless?: boolean
  paths?: Partial<Shell['paths']>
  /** Replaces the end of the process, for a test that outlives its hub. */
  endProcess?: (status: number) => void
}

/** The hub as a plain Node process, its page in an installed browser. What has no counterpart is recorded. */
export interface ChromiumShell extends Shell, Recorder, Pick<Lifetime, 'ended'> {
  readonly kind: 'chromium'
  readonly answers: ScriptedAnswers
  /** The window's own close button: the hub may refuse. */
  pressClose(): void
  /** For Playwright's `chromium.connectOverCDP`. */
  playwrightTransport(): Promise<ConnectOverCDPTransport>
  /** A PNG picture of the page. */
  takePicture(): Promise<Buffer>
}
