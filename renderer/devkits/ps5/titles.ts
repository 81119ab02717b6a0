import { isLeft, right } from '../../../shared/core/result.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { orFailure } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'
import type { Titles } from '../playstation/titles.ts'

const { application, installer, launcher, package: packages, prosperoPubCmd, sdk } = PS5Proxy

/** What is on the devkit of an address. Only a devkit that is on, and that the member holds, can be asked. */
export const usePS5Titles = polled({
  everyMs: 5000,
  async read(target: string) {
    const installed = orFailure(await packages.list({ target }))
    return right<Titles>({ installed, running: orFailure(await application.list({ target })) })
  },
  follow(tell) {
    const stops = [installer.onInstallingCommandChanged(tell), launcher.onStatusChanged(tell)]
    return () => stops.forEach((stop) => stop())
  },
})

/** The game in the one package of a build's folder. */
export const usePS5Package = polled({
  everyMs: 30_000,
  async read(folder: string) {
    const file = await sdk.findPkgFilePathsinAppDir(folder)
    return isLeft(file) ? file : orFailure(await prosperoPubCmd.imageInfo(file.right))
  },
})
