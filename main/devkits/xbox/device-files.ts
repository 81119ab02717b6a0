/** Stores the member's Xbox devkits on disk. */
import path from 'node:path'

import type { Clock } from '../../../shared/core/clock.ts'
import { list } from '../../../shared/core/codec.ts'
import type { Codec } from '../../../shared/core/codec.ts'
import { DefaultXboxCodec, XboxDeviceCodec } from '../../../shared/devkits/xbox/records.ts'
import { setAside } from '../../files/set-aside.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'
import type { XboxDeviceManager } from './device-manager.ts'

const RETRY_MS = 5000

interface FilePair<T> {
  load(): Promise<T | null>
  /** While a write is running, only the newest value is kept for the next one. */
  save(value: T): void
  /** Resolves once every write has ended, even if it has failed. */
  settled(): Promise<void>
}

/** A file and its copy. The copy is read if the file is damaged, but not if it is missing. */
function makeFilePair<T>(file: string, codec: Codec<T>, clock: Clock): FilePair<T> {
  const files = [file, `${file}.bak`]
  const damaged = new Set<string>()
  let pending: { value: T } | null = null
  let writing: Promise<void> | null = null
  let stopRetry = () => {}

  /** Returns false if the write fails. */
  async function write(place: string, value: T): Promise<boolean> {
    try {
      if (damaged.has(place)) await setAside(place)
      damaged.delete(place)
    } catch {
      return false
    }
    return (await syncImpl(place, value, { clock })).error === null
  }

  async function writePending(): Promise<void> {
    stopRetry()
    let unsaved: typeof pending = null
    while (pending) {
      const written: { value: T } = pending
      pending = unsaved = null
      for (const place of files) if (!(await write(place, written.value))) unsaved = written
    }
    writing = null
    if (!unsaved) return
    // The disk is full, or another program uses the file.
    pending = unsaved
    stopRetry = clock.after(RETRY_MS, () => void writeAll())
  }
  const writeAll = () => (writing ??= writePending())

  return {
    async load() {
      for (const place of files) {
        const { value, error } = await loadImpl(place, codec, { patience: clock })
        if (error === null) return value
        damaged.add(place)
      }
      return null
    },
    save(value) {
      pending = { value }
      void writeAll()
    },
    settled: () => (pending ? writeAll() : (writing ?? Promise.resolve())),
  }
}

/**
 * Loads the devkits, and saves them whenever they change. Returns a function that waits until everything is on disk.
 */
export async function bindToStorage(
  manager: XboxDeviceManager,
  folder: string,
  clock: Clock,
): Promise<() => Promise<unknown>> {
  const devices = makeFilePair(path.join(folder, 'xboxsetting'), list(XboxDeviceCodec), clock)
  manager.loadDevices((await devices.load()) ?? [])
  const saveDevices = () => devices.save([...manager.managedDevices.values()])
  for (const change of ['add', 'remove', 'update'] as const) manager.events.subscribe(change, saveDevices)

  async function bindDefault(name: string, preferred: XboxDeviceManager['xsxDefault']) {
    const pair = makeFilePair(path.join(folder, name), DefaultXboxCodec, clock)
    preferred.load(await pair.load())
    preferred.events.subscribe('update', pair.save)
    return pair
  }
  const pairs = [
    devices,
    await bindDefault('xboxonedefault', manager.xboxOneDefault),
    await bindDefault('xsxdefault', manager.xsxDefault),
  ]
  return () => Promise.all(pairs.map(({ settled }) => settled()))
}
