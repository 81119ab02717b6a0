/** Times that somebody played a game, with the machine it ran on. */
import { boolean, list, nullable, number, optional, optionalOrNull, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

/** What was recorded while the game ran. */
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
    /** How long the session lasted. */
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
    /** See `isSessionProfilerExist`. */
    last_profiler_time: optional(text),
    /** The player on the Vantor platform. */
    external_user_id: optional(text),
  },
  'Session',
)
export type PlaySession = TypeOf<typeof SessionCodec>

export const SessionListResponseCodec = ResponseBodyWithPagination(list(SessionCodec))

/** What is found among a game's sessions. */
export const SessionPlatformCodec = record(
  { device_names: nullable(list(text)), operating_systems: nullable(list(text)) },
  'SessionPlatform',
)

export const SessionCountCodec = record({ build_id: text, num_of_session: number }, 'SessionCount')

const ZERO_TIME = '0001-01-01T00:00:00Z'

/** Whether the session's last profiler time stands for real data. */
export const isSessionProfilerExist = (time: string): boolean => time !== ZERO_TIME
