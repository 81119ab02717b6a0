/**
 * The files that a game sends with a crash: log, context, dump, the machine's report, and a video of the last seconds.
 */
import { createHash } from 'node:crypto'

import { clip } from '../content/clip.ts'
import type { Call } from '../http/service.ts'
import { machine, playSessionsOf } from '../world/play-sessions.ts'
import type { World } from '../world/world.ts'
import { sessionOf } from './crash-rows.ts'
import type { CrashRow } from './crash-rows.ts'

/**
 * Makes up the files of a crash from its row, puts them into the studio's storage and hands back
 * their names, types and addresses. storeCrashFiles is the way in: logOf and contextOf build the
 * texts, and its inner put stores each file. The hardware report goes another way, as
 * hardwareReportOf returns text and stores nothing. Paths depend only on the event id and the file
 * name, so repeated requests write to the same places.
 */
interface CrashFile {
  name: string
  content_type: string
  download_url: string
}

/**
 * Partial, because a crash without files has none of these keys and one that was not filmed lacks
 * video and keystrokes. Readers have to allow for undefined.
 */
type CrashFiles = Partial<Record<'log' | 'context' | 'dump' | 'video' | 'keystrokes', CrashFile>>

/** Creates the files at the first request. Builds for players outside the studio do not record a video. */
export function storeCrashFiles({ world, studio: { storage } }: Call, row: CrashRow): CrashFiles {
  const { crash, event } = row
  // Only an explicit false means no files; a crash that leaves hasFiles unset gets them.
  if (crash.hasFiles === false) return {}
  const put = (name: string, type: string, content: Parameters<typeof storage.put>[1]) => {
    // Uses the id of the event, not of the crash, so that two events of one issue do not overwrite
    // each other's log.
    const path = `crashes/${event.id}/${name}`
    storage.put(path, content)
    return { name, content_type: type, download_url: storage.readAddress(path) }
  }
  // An unset hasVideo means no video, while an unset isLive does not prevent one. The keystrokes
  // belong to the video: both are stored or neither.
  const isFilmed = crash.hasVideo === true && crash.isLive !== true
  return {
    log: put('game.log', 'text/plain', logOf(row)),
    context: put('crash.xml', 'text/xml', contextOf(world, row)),
    dump: put('crash.dmp', 'application/octet-stream', `dump of ${event.id}`),
    ...(isFilmed && {
      video: put('crash.webm', 'video/webm', clip()),
      keystrokes: put('keystrokes.vtt', 'text/vtt', keystrokes),
    }),
  }
}

/**
 * WebVTT cues that cover ten seconds without a gap, the same for each filmed crash. The header
 * must stay at the very start, and the blank lines separate the cues.
 */
const keystrokes = `WEBVTT

00:00.000 --> 00:02.500
W

00:02.500 --> 00:05.000
W + Shift

00:05.000 --> 00:06.500
Space

00:06.500 --> 00:10.000
Esc
`

/** The lines of a game's log. Each "{n}" is replaced by a different number. */
const happenings = [
  'Streaming: cell quay/{n} requested, {n} assets, priority 3',
  'Streaming: cell quay/{n} ready after {n} ms',
  'Audio: bank harbor_night loaded in {n} ms',
  'Light: {n} lamps registered',
  'Light: Warning: lamp {n} has no shadow proxy, using its own mesh',
  'Save: slot_02 written in {n} ms',
  'Net: peer 3 answers within {n} ms',
  'Net: Warning: {n} packets had to be sent again',
  'Physics: island {n} went to sleep',
  'Quest: night_ferry reached step {n}',
  'Textures: {n} MB in use',
  'Textures: Warning: the pool is over its budget by {n} MB',
  'Input: second pad connected as player {n}',
  'Save: Error: slot_{n} is locked by another program, trying again',
  'Ferry: docked at pier {n}, {n} passengers on board',
]

const USUAL_LINES = 240
/**
 * With the usual 240 lines, a log starts 240 × 2.5 s = 10 minutes before the crash.
 */
const LINE_MS = 2500

/** The log is different for each crash, but always the same for one crash. */
function logOf({ crash, event, game }: CrashRow): string {
  // The digest has 64 bytes of 0 to 255 and depends on the event id alone, which makes the log
  // repeatable without storing its choices.
  const noise = createHash('sha512').update(event.id).digest()
  const endMs = Date.parse(event.time)
  const { logLines = USUAL_LINES } = crash
  const stamp = (line: number) =>
    `[${new Date(endMs - (logLines - line) * LINE_MS).toISOString().slice(11, 23)}]`
  // One line fewer than logLines, because the start line has stamp 0 and the crash line has stamp
  // logLines; these fill 1 to logLines - 1.
  const lines = Array.from({ length: logLines - 1 }, (_, at) => {
    const number = noise[at % noise.length]! + at
    const text = happenings[number % happenings.length]!
    // All {n} of one line get the same value, from 0 to 212. Number 40 picks index 10 of the 15
    // texts, and 40 × 7 % 213 = 67 gives "Textures: 67 MB in use".
    return `${stamp(at + 1)} ${text.replaceAll('{n}', String((number * 7) % 213))}`
  })
  return [
    `${stamp(0)} ${game.name} starts`,
    ...lines,
    `${stamp(logLines)} Crash: Error: ${crash.message}`,
    ...crash.callstack.map((frame) => `    ${frame.function} (${frame.location}:${frame.line_number})`),
    '',
  ].join('\n')
}

/**
 * Works in a single pass, so the & of a new reference is not escaped again: & becomes &#38; just
 * once. The double quote is included because contextOf also puts values into attributes.
 */
const escapeXml = (text: string) => text.replaceAll(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`)

function contextOf(world: World, { crash, event, game, build, version }: CrashRow): string {
  // The keys become element names without escaping, so a new one must be a valid XML name with no
  // spaces. A deleted build or version leaves its elements empty.
  const facts = {
    Type: crash.type,
    Message: crash.message,
    Game: game.name,
    Version: version?.version_string ?? '',
    Build: build?.build_name ?? '',
    Engine: `${build?.engine_name ?? ''} ${build?.engine_version ?? ''}`.trim(),
    Platform: build?.platform_name ?? '',
    Computer: event.computerName,
    Time: event.time,
    Session: sessionOf(world, { event }),
  }
  const lines = Object.entries(facts).map(([name, value]) => `  <${name}>${escapeXml(value)}</${name}>`)
  const frames = crash.callstack.map(
    ({ function: name, location, line_number }) =>
      `    <Frame function="${escapeXml(name)}" file="${escapeXml(location)}" line="${line_number}" />`,
  )
  return ['<Crash>', ...lines, '  <Stack>', ...frames, '  </Stack>', '</Crash>', ''].join('\n')
}

/** Has the same format as the report of the system's own tool, with framed titles. */
export function hardwareReportOf(world: World, row: CrashRow): string {
  // A report that comes with the crash is returned as it is, even an empty one; only undefined
  // leads to a made-up report.
  if (row.crash.hardwareReport !== undefined) return row.crash.hardwareReport
  const sessionId = sessionOf(world, row)
  const session = playSessionsOf(world).find(({ id }) => id === sessionId)
  // What the session knows overrides the general machine. If no session is found, spreading
  // undefined adds nothing and the machine's values remain.
  const known = { ...machine, ...session }
  const sections: Record<string, Record<string, string>> = {
    'System Information': {
      'Machine name': row.event.computerName,
      'Operating system': `${known.operating_system} ${known.operating_version}`,
      Processor: known.cpu,
      Memory: `${session?.memory ?? 32_768} MB`,
      'Last program': row.game.name,
    },
    'Display Devices': {
      'Card name': known.gpu,
      'Driver version': session?.gpu_driver ?? '',
      'Current mode': '2560 x 1440 (32 bit) (144Hz)',
    },
    'Sound Devices': { Description: 'Speakers', 'Default sound playback': 'Yes' },
    Drives: { Drive: 'C:', 'Free space': '412.6 GB', 'File system': 'NTFS' },
  }
  return Object.entries(sections)
    .map(([title, facts]) => {
      const frame = '-'.repeat(title.length)
      // Right-aligns the names so that the colons line up: "Memory" gets 18 spaces in front. A
      // name longer than 24 characters would not be cut, but would break the column.
      const lines = Object.entries(facts).map(([name, value]) => `${name.padStart(24)}: ${value}`)
      // The empty last entry ends the section with a line break, which together with the outer
      // join leaves a blank line between sections.
      return [frame, title, frame, ...lines, ''].join('\n')
    })
    .join('\n')
}
