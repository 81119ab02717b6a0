/** What has gone wrong with plain builds on their way, by control id. It outlives a reload of the page. */
import { useSyncExternalStore } from 'react'

import { dictionary, list } from '../../shared/core/codec.ts'
import { BaseAppEvent } from '../../shared/core/events.ts'
import type { Unsubscribe } from '../../shared/core/events.ts'
import { InstallErrorsCodec } from '../../shared/installers/install-errors.ts'
import type { InstallError } from '../../shared/installers/install-errors.ts'
import { keptHere } from '../foundation/hooks/hooks.ts'
import { downloadManagerProxy } from '../foundation/proxies/proxies.ts'

const keptErrors = keptHere('Installation.ErrorMap', dictionary(list(InstallErrorsCodec)), {})

/** A download that fails again and again must not fill the storage. */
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
    /** Oldest first. */
    getError,
    clearError: (controlId: string) => change(controlId, null),
    /** Notes what the downloader tells from now on. */
    follow: (): Unsubscribe =>
      downloadManagerProxy.installationErrors(({ controlId, error }) =>
        change(controlId, [...(getError(controlId) ?? []), error].slice(-MOST_OF_ONE)),
      ),
  }
}

export const installationErrorMap = makeErrorMap()

const watch = (tell: () => void) => installationErrorMap.events.subscribe('change', tell)

/** Of one control. Another list only when it has changed. */
export const useInstallationErrors = (controlId: string): Errors =>
  useSyncExternalStore(watch, () => installationErrorMap.getError(controlId) ?? NONE)
