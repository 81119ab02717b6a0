/** The methods with which games, versions, builds and channels are created. */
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
  /** Adds a track. The builds are listed oldest first, and the last one is the head. */
  track(name: string, ...builds: SampleBuild[]): TrackBuilder
  subscribe(...members: Member[]): ChannelBuilder
  /** Gives members and groups access to a private channel. */
  admit(...viewers: (Member | Group)[]): ChannelBuilder
  /** Members get the invitation in their notifications. */
  invite(...members: Member[]): ChannelBuilder
  /** Members lose access to the channel. Their hubs are told to remove its builds. */
  revoke(...members: Member[]): ChannelBuilder
}

export interface TrackBuilder {
  id: string
  row: Track
  /** Makes the build the track's head. An open page shows it after its next request for the heads. */
  add(build: SampleBuild, time?: string): TrackBuilder
}

export interface GameBuilder {
  id: string
  row: Game
  /** Returns the version with this name. Creates it if the game does not have it yet. */
  version(name: string, options?: Partial<Version>): VersionBuilder
  /** Adds a build to version 1.0. */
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

/** A string is the file's text. A number is the size of a file with generated content. */
export type FileSource = string | number | Content

export interface BuildOptions {
  /** A platform's name, or a target such as "android::arm64-v8a". */
  platform?: string
  name?: string
  /** The number of files, including the program that Play starts, or the files themselves. */
  files?: number | Record<string, FileSource>
  /** The size of each generated file. */
  fileBytes?: number
  /** Adds the program that Play starts, if `files` lists the files by name. */
  playable?: boolean
  /** Makes it a smart build, which the maker's tool installs. */
  smart?: boolean
  /** Creates only the record, as if nothing was uploaded yet. */
  empty?: boolean
  /** Changes details of the stored content, such as `{ obsoleteFiles: ['old.pak'] }`. */
  content?: Partial<BuildContent>
  row?: Partial<BuildRow>
}

export interface SampleBuild {
  id: string
  row: BuildRow
  content: BuildContent
  /** By path. The next build can be made from them. */
  files: Record<string, Content>
}
