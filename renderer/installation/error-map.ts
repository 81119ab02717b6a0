/** The download errors of plain builds, by control id. They are stored, so that they survive a reload of the page. */
import { useSyncExternalStore } from 'react'

import { dictionary, list } from '../../shared/core/codec.ts'
import { BaseAppEvent } from '../../shared/core/events.ts'
import type { Unsubscribe } from '../../shared/core/events.ts'
import { InstallErrorsCodec } from '../../shared/installers/install-errors.ts'
import type { InstallError } from '../../shared/installers/install-errors.ts'
import { keptHere } from '../foundation/hooks/hooks.ts'
import { downloadManagerProxy } from '../foundation/proxies/proxies.ts'

const keptErrors = keptHere('Installation.ErrorMap', dictionary(list(InstallErrorsCodec)), {})

/** Limits the stored errors of a download that keeps failing. */
const MOST_OF_ONE = 50

type Errors = InstallError[]
type Told = { controlId: string; errors: Errors | null }

const NONE: Errors = []

function makeErrorMap() {
  const events = new BaseAppEvent<{ change: Told }>()
  let known: Map<string, Errors> | null = null

  function read(): Map<string, Errors> {
    known ??= new Map(Object.entries(keptErrors.get()))
    return known
  }
  function change(controlId: string, errors: Errors | null): void {
    if (errors) read().set(controlId, errors)
    else read().delete(controlId)
    void events.emit('change', { controlId, errors })
    keptErrors.set(Object.fromEntries(read()))
  }
  const getError = (controlId: string): Errors | null => read().get(controlId) ?? null

  return {
    events,
    /** Returns the errors, oldest first. */
    getError,
    clearError: (controlId: string) => change(controlId, null),
    /** Collects the downloader's errors from now on. */
    follow: (): Unsubscribe =>
      downloadManagerProxy.installationErrors(({ controlId, error }) =>
        change(controlId, [...(getError(controlId) ?? []), error].slice(-MOST_OF_ONE)),
      ),
  }
}

export const installationErrorMap = makeErrorMap()

const watch = (tell: () => void) => installationErrorMap.events.subscribe('change', tell)

/** The errors of one control. Returns the same array until they change. */
export const useInstallationErrors = (controlId: string): Errors =>
  useSyncExternalStore(watch, () => installationErrorMap.getError(controlId) ?? NONE)
