/** Creates archives for the maker's support: recent logs, chosen files and the hub's stores without their secrets. */
import { mkdir } from 'node:fs/promises'
import path from 'node:path'

import { DAY_MS } from '../../../shared/core/clock.ts'
import { runSystemTool } from '../../processes/console-text.ts'
import { service } from '../hub.ts'
import type { Machine } from '../hub.ts'
import { makeTimeString, redact, scopedLogSettled } from '../logs/logs.ts'
import {
  changedSince,
  FIXED_SCOPED_LOGS,
  listFilesBelow,
  listRecentLogs,
  listStores,
} from './bundle-files.ts'
import { makeZipWriter } from './zip-writer.ts'
import type { ZipWriter } from './zip-writer.ts'

export interface BundleContent {
  /** The first part of the bundle's name. */
  outputName: string
  /** The bundle contains the recent files of this folder, and is created in it. */
  logDir: string
  filePaths: readonly string[]
  additionalData?: string
  isZipAppData?: boolean
  isZipScopedLogs?: boolean
  withSmartBuildLog?: boolean
  logAgeInDays?: number
  tracert?: string
}

export interface StoreBundle {
  productName: string
  outputFolder: string
  error?: string
}

export interface SupportBundles {
  /** Resolves with the bundle's path. The caller removes the bundle; bundles left behind are removed with old logs. */
  zipFiles(content: BundleContent): Promise<string>
  zipLocalDb(bundle: StoreBundle): Promise<string>
  /** Returns the route to a server, or undefined where the system has no tool for that. */
  getTracert(url: string): Promise<string | undefined>
}

export const supportBundles = service<SupportBundles>('support bundles')

interface SupportBundlesOptions {
  machine: Pick<Machine, 'clock' | 'env' | 'homeDir' | 'platform'>
  userDataDir: string
}

/** The name comes from the page, and must not contain a path. */
const toFileName = (name: string): string => name.replaceAll(/[<>:"/\\|?*]/g, '_')

/**
 * Creates the bundle's own folder and returns its name. If two bundles are requested at the same moment, the second
 * one gets a later time.
 */
async function takeStamp(logDir: string, name: string, time: number): Promise<string> {
  const stamp = `${name}-${makeTimeString(time)}`
  const folder = path.join(logDir, stamp)
  const made = await mkdir(folder, { recursive: true }).catch(() => folder)
  return made === undefined ? takeStamp(logDir, name, time + 1) : stamp
}

/** Never rejects, since an incomplete bundle still helps. */
async function writeArchive(archive: string, fill: (zip: ZipWriter) => Promise<void>): Promise<string> {
  try {
    await mkdir(path.dirname(archive), { recursive: true })
    const zip = makeZipWriter(archive)
    await fill(zip)
    await zip.finish()
  } catch (error) {
    console.error('The support bundle is incomplete', error)
  }
  return archive
}

export function makeSupportBundles({ machine, userDataDir }: SupportBundlesOptions): SupportBundles {
  const { clock, env, homeDir, platform } = machine

  async function listFiles(content: BundleContent, since: number) {
    return {
      beforeTexts: [
        ...(await listRecentLogs(content.logDir, since)),
        ...content.filePaths.map((file) => ({ file, name: path.basename(file) })),
      ],
      afterTexts: [
        ...(content.isZipAppData ? await listStores(userDataDir) : []),
        ...(content.isZipScopedLogs
          ? FIXED_SCOPED_LOGS.map((name) => ({ file: path.join(userDataDir, 'log', name), name }))
          : []),
      ],
      ofMakersTool: content.withSmartBuildLog
        ? await listFilesBelow(path.join(homeDir, '.nimbrel'), 'smartbuild', changedSince(since))
        : [],
    }
  }

  return {
    async zipFiles(content) {
      await scopedLogSettled()
      const now = clock.now()
      const stamp = await takeStamp(content.logDir, toFileName(content.outputName), now)
      const since = now - DAY_MS * (content.logAgeInDays ?? 1)
      const { beforeTexts, afterTexts, ofMakersTool } = await listFiles(content, since)
      return writeArchive(path.join(content.logDir, stamp, `${stamp}.zip`), async (zip) => {
        for (const { file, name } of beforeTexts) await zip.addFile(file, name)
        if (content.additionalData) zip.addText(redact(content.additionalData), 'additionalData.txt')
        if (content.tracert) zip.addText(content.tracert, 'tracert.log')
        for (const { file, name } of afterTexts) await zip.addFile(file, name)
        // The hub's own logs contain no secrets. This tool, however, gets tokens and keys on its command line.
        for (const { file, name } of ofMakersTool) await zip.addFile(file, name, redact)
      })
    },
    async zipLocalDb({ productName, outputFolder, error }) {
      const time = makeTimeString(clock.now())
      const files = await listStores(path.join(path.dirname(userDataDir), productName))
      return writeArchive(path.join(outputFolder, `appdata-${time}.zip`), async (zip) => {
        for (const { file, name } of files) await zip.addFile(file, name)
        if (error) zip.addText(redact(error), `error-${time}.txt`)
      })
    },
    async getTracert(url) {
      const host = url.replace(/^https?:\/\//, '').replace(/\/$/, '')
      const trace = await runSystemTool('tracert', [host], { env, platform })
      return trace._tag === 'Right' ? trace.right : undefined
    },
  }
}
