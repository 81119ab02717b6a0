/** What the makers of games, versions, builds and channels offer. */
import type { Content } from '../content/content.ts'
import type {
  BuildRow,
  BuildContent,
  ChannelRow,
  Crash,
  Game,
  Group,
  Member,
  PlaytestRow,
  Track,
  Version,
} from './rows.ts'

export interface VersionBuilder {
  id: string
  row: Version
  build(options?: BuildOptions): SampleBuild
}

export interface ChannelBuilder {
  id: string
  row: ChannelRow
  /** A line of builds for one platform; the builds are given oldest first, the last one is the head. */
  track(name: string, ...builds: SampleBuild[]): TrackBuilder
  subscribe(...members: Member[]): ChannelBuilder
  /** Lets members and groups see the channel although it is private. */
  admit(...viewers: (Member | Group)[]): ChannelBuilder
  /** Members find an invitation among their notifications. */
  invite(...members: Member[]): ChannelBuilder
  /** Takes the channel away from members. Their hubs are told to remove what came from it. */
  revoke(...members: Member[]): ChannelBuilder
}

export interface TrackBuilder {
  id: string
  row: Track
  /** Makes the build the track's new head. Open pages see it when they next ask for the heads. */
  add(build: SampleBuild, time?: string): TrackBuilder
}

export interface GameBuilder {
  id: string
  row: Game
  /** The version of that name, made when the game has none yet. */
  version(name: string, options?: Partial<Version>): VersionBuilder
  /** A build of version 1.0. */
  build(options?: BuildOptions): SampleBuild
  channel(name: string, options?: Partial<ChannelRow>): ChannelBuilder
  playtest(name: string, state?: PlaytestRow['state'], options?: Partial<ChannelRow>): ChannelBuilder
  crash(message: string, options: CrashOptions): Crash
}

export interface CrashOptions extends Partial<Crash> {
  build: { id: string }
  times?: number
  playtestId?: string
}

/** A text is the file's text, a number its size in made-up bytes. */
export type FileSource = string | number | Content

export interface BuildOptions {
  /** A platform's name, or a target such as "android::arm64-v8a". */
  platform?: string
  name?: string
  /** How many files, the program that Play starts being the first; or the files themselves. */
  files?: number | Record<string, FileSource>
  /** The size of each counted file. */
  fileBytes?: number
  /** Adds the program that Play starts to files that are given by name. */
  playable?: boolean
  /** Installed by the maker's tool in place of the hub's own downloader. */
  smart?: boolean
  /** Only the record exists; nothing was uploaded. */
  empty?: boolean
  /** Details of the stored content, such as `{ obsoleteFiles: ['old.pak'] }`. */
  content?: Partial<BuildContent>
  row?: Partial<BuildRow>
}

export interface SampleBuild {
  id: string
  row: BuildRow
  content: BuildContent
  /** By path, so that the next build can be made from them. */
  files: Record<string, Content>
}
