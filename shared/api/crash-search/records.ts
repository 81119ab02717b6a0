import { boolean, dictionary, list, nameOf, nullable, number, record, text } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'
import { CrashCallstackCodec, CrashModuleCodec } from '../crash-events/records.ts'

export const SEARCH_TYPE = Enum('crash')

export const CrashSearchResultCodec = record(
  {
    type: text,
    event_id: text,
    user_id: text,
    callstacks: list(CrashCallstackCodec),
    modules: list(CrashModuleCodec),
    exception_message: text,
    game_version: text,
    time: text,
    session_id: text,
    seen: boolean,
    source_context: text,
    additional_info: nullable(dictionary(text)),
    platform_name: text,
    platform_architecture: text,
    engine_name: text,
    engine_version: text,
    user_name: text,
    computer_name: text,
    crash_type: text,
    crash_guid: text,
    version_id: text,
    version_string: text,
    game_id: text,
    game_name: text,
    ip_address: text,
    operating_system: text,
    operating_version: text,
    system_architecture: text,
    cpu: text,
    gpu: text,
    country: text,
    locale: text,
    issue_id: text,
  },
  'CrashSearchResult',
)

export const SearchResultCodec = record(
  {
    data: CrashSearchResultCodec,
    type: nameOf(SEARCH_TYPE),
    /** How well the crash matches the search. */
    score: number,
  },
  'SearchResult',
)

export const SearchResultListResponseCodec = ResponseBodyWithPagination(list(SearchResultCodec))
