/** Play sessions: when somebody played a game, and on which machine. */
import { boolean, list, nullable, number, optional, optionalOrNull, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

/** What was recorded during the session. */
export const SessionConfigurationCodec = record(
  {
    enable_cpu_profiling: boolean,
    enable_crashreporter: boolean,
    enable_gpu_profiling: boolean,
    enable_memory_profiling: boolean,
    enable_microprofile: boolean,
    fps: number,
    kps: number,
    store_crash_video: boolean,
    store_dxdiag: boolean,
    subtitle: text,
    /** The length of the session. */
    total_seconds: number,
  },
  'SessionConfiguration',
)

export const SessionCodec = record(
  {
    build_id: text,
    country: text,
    cpu: text,
    game_version_id: text,
    gpu: text,
    gpu_driver: text,
    id: text,
    ip_address: text,
    locale: text,
    memory: number,
    metadata_id: text,
    operating_system: text,
    operating_version: text,
    renderer: text,
    session_started_at: text,
    system_architecture: text,
    device_name: text,
    computer_name: text,
    user_name: text,
    configurations: optionalOrNull(SessionConfigurationCodec),
    /** Check it with `isSessionProfilerExist`, because the backend may send a zero time. */
    last_profiler_time: optional(text),
    /** The player's user id on the Vantor platform. */
    external_user_id: optional(text),
  },
  'Session',
)
export type PlaySession = TypeOf<typeof SessionCodec>

export const SessionListResponseCodec = ResponseBodyWithPagination(list(SessionCodec))

/** The devices and operating systems that occur in a game's sessions. */
export const SessionPlatformCodec = record(
  { device_names: nullable(list(text)), operating_systems: nullable(list(text)) },
  'SessionPlatform',
)

export const SessionCountCodec = record({ build_id: text, num_of_session: number }, 'SessionCount')

const ZERO_TIME = '0001-01-01T00:00:00Z'

/** False for the zero time that the backend sends when there is no profiler data. */
export const isSessionProfilerExist = (time: string): boolean => time !== ZERO_TIME
