/** Single crashes. Crashes with the same cause belong to one issue: see `crash-issues`. */
import {
  boolean,
  dictionary,
  list,
  nullable,
  number,
  optionalOrNull,
  record,
  text,
} from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

export const CrashCallstackCodec = record(
  {
    function: text,
    /** The path of the source file. */
    location: text,
    line_number: number,
    module: text,
    /** Ignored frames are dimmed. */
    is_ignored: boolean,
  },
  'CrashCallstack',
)
export type CrashCallstack = TypeOf<typeof CrashCallstackCodec>

export const EventCodec = record(
  {
    id: text,
    seen: boolean,
    time_occurrence: text,
    user_id: text,
    engine_name: text,
    game_name: text,
    game_id: text,
    game_version_id: text,
    game_version_name: text,
    platform_name: text,
    exception_message: text,
    issue_id: text,
    /** The crash came from an editor, not from a packaged build. */
    editor_build: boolean,
    computer_name: text,
    user_name: text,
    /** The frame that lists show. */
    callstack: CrashCallstackCodec,
    build_id: text,
    build_name: text,
    comment: text,
    /** The id that the game gave the crash. */
    crash_guid: optionalOrNull(text),
    /** Such as "Crash", "Assert", "Ensure", "AbnormalShutdown", "GPUCrash" or "Stall". */
    crash_type: optionalOrNull(text),
  },
  'Event',
)
export type Event = TypeOf<typeof EventCodec>

export const EventListResponseCodec = ResponseBodyWithPagination(list(EventCodec))
export type EventListResponse = TypeOf<typeof EventListResponseCodec>

/** A module that was loaded when the game crashed. */
export const CrashModuleCodec = record(
  { address: text, memsize: text, module: text, path: text, version: text },
  'CrashModule',
)
export type CrashModule = TypeOf<typeof CrashModuleCodec>

/** One crash with all details. `confidential`, because the addresses of its files are signed. */
export const CrashEventCodec = confidential(
  record(
    {
      event_id: text,
      callstacks: list(CrashCallstackCodec),
      dmp_file_url: text,
      exception_message: text,
      game_version: text,
      keystroke_url: text,
      log_file_url: text,
      modules: list(CrashModuleCodec),
      seen: boolean,
      session_id: text,
      time_occurrence: text,
      user_id: text,
      video_url: text,
      source_context: text,
      additional_info: nullable(dictionary(text)),
      platform_name: text,
      platform_architecture: text,
      engine_name: text,
      engine_version: text,
      game_version_name: text,
      comment: text,
      crash_guid: text,
      game_version_id: text,
      crash_type: text,
      build_id: text,
      build_name: text,
      /** The crash came from a live build. */
      is_live: boolean,
      user_name: text,
      computer_name: text,
      crash_xml_url: text,
      unity_csharp_callstacks: optionalOrNull(list(CrashCallstackCodec)),
      unity_java_callstacks: optionalOrNull(list(CrashCallstackCodec)),
    },
    'CrashEvent',
  ),
)
export type CrashEvent = TypeOf<typeof CrashEventCodec>

export const CrashEventFileCodec = confidential(
  record({ content_type: text, download_url: text, name: text }, 'CrashEventFile'),
)

export const CrashEventFilesCodec = record({ files: list(CrashEventFileCodec) }, 'CrashEventFiles')

export const AffectedUserByEventCodec = record(
  { total_crash: number, total_session: number, last_occurrence: text, computer_name: text, user_name: text },
  'AffectedUserByEvent',
)

export const AffectedUserByEventResponseCodec = ResponseBodyWithPagination(list(AffectedUserByEventCodec))

export const CrashByGuidCodec = record(
  {
    editor_build: boolean,
    event_id: text,
    game_id: text,
    game_version_id: text,
    issue_id: text,
    time_occurrence: text,
  },
  'CrashByGuid',
)

/** A search condition on the additional data that games attach to crashes. */
export const CrashAdditionalInfoCodec = record(
  { key: text, operator: text, value: text },
  'CrashAdditionalInfo',
)
export type CrashAdditionalInfo = TypeOf<typeof CrashAdditionalInfoCodec>

export const CrashGroupingRuleCodec = record(
  { message: text, module: text, platform: text, category: text },
  'CrashGroupingRule',
)

/** The rules by which a game's crashes are grouped into issues. */
export const CrashGroupingCodec = record(
  { line_num: number, rules: list(CrashGroupingRuleCodec) },
  'CrashGrouping',
)
export type CrashGrouping = TypeOf<typeof CrashGroupingCodec>
