import { number, record } from '../../../shared/core/codec.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'
import type { DownloaderPaths } from './paths.ts'

/** In units of 1000 bytes per second; 0 stands for no limit. */
export const SpeedLimitConfigCodec = record({ speedLimit: number }, 'SpeedLimitConfig')

export const loadSpeedLimitConfig = (paths: DownloaderPaths) =>
  loadImpl(paths.resolveSpeedLimitConfigPath(), SpeedLimitConfigCodec)

/** Older versions of the hub expect the second field, but do not use its value. */
export const syncSpeedLimitConfig = (paths: DownloaderPaths, { speedLimit }: { speedLimit: number }) =>
  syncImpl(paths.resolveSpeedLimitConfigPath(), { speedLimit, throttleGroup: null })
