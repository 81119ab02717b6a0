import { rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { repeat } from '../../../shared/core/clock.ts'
import { FullDiskChannels } from '../../../shared/frame/full-disk.ts'
import { isInside } from '../../files/inside.ts'
import { noRoomEvents } from '../../files/no-room.ts'
import type { Feature } from '../hub.ts'
import { dataDirPaths } from './data-dir-paths.ts'

const TRY_AGAIN_MS = 5000

/** More than any store needs, so that the notice does not keep appearing and disappearing. */
const ENOUGH = new Uint8Array(1024 * 1024)

/** Shows a notice while the disk has no room for the hub's own files. For builds, their cards report this. */
export const fullDiskFeature: Feature = {
  name: 'full disk',
  channels: [FullDiskChannels],
  start(hub) {
    const { bridge, machine, onStop } = hub
    const dirs = hub.use(dataDirPaths)
    const publisher = bridge.makePublisher(FullDiskChannels.onChange)
    // A file with such a name is removed at the next start.
    const trial = path.join(dirs.getAppDataDir(), 'room.00000000.tmp')
    let isFull = false
    let stopTrying = () => {}

    function change(value: boolean) {
      isFull = value
      publisher.sendToAll(value)
    }
    async function tryAgain() {
      const hasRoom = await writeFile(trial, ENOUGH).then(
        () => true,
        () => false,
      )
      await rm(trial, { force: true }).catch(() => {})
      if (!hasRoom) return
      stopTrying()
      change(false)
    }
    const stopListening = noRoomEvents.subscribe('noRoom', (file) => {
      const isOwn = isInside(dirs.getUserDataDir(), file) && !isInside(dirs.getUserDataBuildDir(), file)
      if (isFull || !isOwn) return
      change(true)
      stopTrying = repeat(machine.clock, TRY_AGAIN_MS, tryAgain)
    })
    onStop(() => {
      stopListening()
      stopTrying()
    })
    bridge.bindEndpoints(FullDiskChannels, { isFull: () => isFull })
  },
}
