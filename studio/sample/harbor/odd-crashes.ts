/** Crashes that the reports must be able to handle: incomplete, huge, and malicious ones. */
import type { Backend } from '../../http/backend.ts'
import type { GameBuilder, SampleBuild } from '../../world/builders.ts'
import type { Crash, CrashEventRow, Member } from '../../world/rows.ts'
import { playSessionsOf } from '../../world/play-sessions.ts'

/**
 * Adds crashes with unusual content to the harbor game: missing details, texts of a megabyte, and
 * markup or paths where plain names are expected. The table holds only what differs from an
 * ordinary crash, and fillOddCrashes supplies the build and a default event for each entry. One
 * more crash has an event on every build it is given. Apart from that, nameAnOutsidePlayer gives
 * an outside account to the session of an existing crash, so it needs crashes that were filled
 * before.
 */
const MEGABYTE = 1024 * 1024

const maliciousScript = `document.title = 'harmed'`
/**
 * The same script sits in an attribute and in an element. A page that runs either one shows it by
 * its changed title.
 */
const markup = `<img src="x" onerror="${maliciousScript}"><script>${maliciousScript}</script>`
/**
 * Rounds up, so the result is never shorter than a megabyte: the 9 characters of 'overflow ' are
 * repeated 116,509 times, which gives 1,048,581. The text must not be empty, or the count becomes
 * infinite and repeat throws.
 */
const megabyteOf = (text: string) => text.repeat(Math.ceil(MEGABYTE / text.length))

interface OddCrash extends Partial<Crash> {
  message: string
  /**
   * Fields that replace those of the default event.
   */
  event?: Partial<CrashEventRow>
}

const oddCrashes: OddCrash[] = [
  {
    message: 'The game ended before it could say why',
    callstack: [{ function: '', location: '', line_number: 0, module: '', is_ignored: false }],
    hasFiles: false,
    hardwareReport: '',
    event: { sessionId: '' },
  },
  { message: 'The night shift has logged every single wave', logLines: 100_000 },
  {
    message: 'Graphics driver does not answer',
    hardwareReport: '------\nSystem\n------\n  Machine name: unknown\n',
  },
  {
    message: `${markup} ${megabyteOf('overflow ')}`,
    callstack: [
      {
        function: `"; rm -rf ~ #${markup}`,
        location: `../../../../etc/passwd${megabyteOf('/..').slice(0, 20_000)}`,
        line_number: 13,
        module: markup,
        is_ignored: false,
      },
    ],
    facts: { [markup]: `$(reboot) ${markup}`, notes: megabyteOf('waves ') },
    event: {
      userId: '../../../users?role=admin#',
      computerName: markup,
      sessionId: '../../sessions?all=true#',
      comment: markup,
    },
  },
]

interface Scene {
  /** One build of each version, oldest first. */
  builds: SampleBuild[]
  members: Member[]
}

export function fillOddCrashes({ world }: Backend, harbor: GameBuilder, { builds, members }: Scene): void {
  const newest = builds.at(-1)!
  // Members repeat when there are more builds than members. Position 0 lies 0.2 days back and each
  // further one 0.4 days more, so position 5 is 2.2 days old.
  const eventOf = (build: SampleBuild, at: number): CrashEventRow => ({
    id: world.newId('odd crash event'),
    userId: members[at % members.length]!.userId,
    computerName: `KIOSK-${at + 1}`,
    time: world.time(0.2 + at * 0.4),
    seen: false,
    comment: '',
    buildId: build.id,
  })
  // Reversing a copy gives the newest build position 0 and thus the latest event, and leaves the
  // caller's order alone.
  harbor.crash('Saved game comes from a version that nobody remembers', {
    build: newest,
    events: builds.toReversed().map(eventOf),
  })
  for (const { message, event, ...crash } of oddCrashes) {
    // The entry's event comes last, so even an empty session id or a strange user id wins over the
    // default.
    harbor.crash(message, { ...crash, build: newest, events: [{ ...eventOf(newest, 0), ...event }] })
  }
}

/** The latest crash of the game's first issue belongs to a player with an account on the linked game platform. */
export function nameAnOutsidePlayer({ world }: Backend, harbor: GameBuilder): void {
  // Takes the first event as the latest, which holds as long as events are stored newest first.
  const [latest] = world.crashes.find(({ gameId }) => gameId === harbor.id)!.events
  const session = playSessionsOf(world).find(({ id }) => id === latest!.sessionId)
  session!.external_user_id = 'tester'
}
