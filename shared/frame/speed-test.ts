import { endpoint } from '../bridge/channels.ts'
import { boolean, nothing, nullable, number, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

export const SpeedDataCodec = record(
  { downloadSpeed: number, downloadUnit: text, isDone: boolean },
  'SpeedData',
)
export type SpeedData = TypeOf<typeof SpeedDataCodec>

export const SpeedTestChannels = {
  /** The first question of a run waits for the whole test. */
  speedtestChannel: endpoint('module/speedtest/get-speed-data', nothing, nullable(SpeedDataCodec)),
}
