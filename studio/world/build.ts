/*
 * Turns a short description of a build into the records that the world keeps: a row in
 * `world.builds` and the build services' content in `world.contents`, linked by the build's id.
 * File sources are settled first, then stored under ids and seeds derived from the build, and
 * finally described by both records. `newBuildContent` can also be called alone for a row that
 * exists already.
 */
import { FlagHelper } from '../../shared/api/builds/flags.ts'
import { generated, given } from '../content/content.ts'
import type { Content } from '../content/content.ts'
import type { BuildOptions, FileSource, SampleBuild } from './builders.ts'
import { platformOf } from './platforms.ts'
import { playableGame } from './playable-game.ts'
import type { PlayableGame } from './playable-game.ts'
import type { BuildRow, BuildContent, Game, Version } from './rows.ts'
import type { World } from './world.ts'

const { hasBuild, hasGameBinary, hasSmartBuild } = FlagHelper

export function makeBuild(
  world: World,
  game: Game,
  version: Version,
  { platform = 'windows', name = '', files = 3, fileBytes = 64 * 1024, ...options }: BuildOptions = {},
): SampleBuild {
  const { smart = false, empty = false, playable = false } = options
  const id = world.newId(`build ${game.name}`)
  const program = playableGame(game.name)
  // A number is a total that includes the game program's own files; a record is taken as it is.
  const named = typeof files === 'number' ? countedFiles(program, files, fileBytes) : files
  // Files named by the caller replace program files with the same path.
  const sources = playable ? { ...program.files, ...named } : named
  const isPlayable = program.entryPoint in sources
  // An empty build stores no files. The seed contains world, build and path, so two generated
  // files of equal size still get different seeds.
  const stored = Object.entries(empty ? {} : sources).map(([path, source]) => ({
    path,
    uuid: world.newId(`file ${id} ${path}`),
    content: intoContent(`${world.seed}/${id}/${path}`, source),
  }))
  const target = platformOf(platform)
  const row: BuildRow = {
    id,
    build_name: name,
    game_version_id: version.id,
    game_version_name: version.version_string,
    platform_name: target.name,
    platform_id: target.id,
    platform_architecture: target.architecture,
    is_stable: 'tbd',
    build_status: 'tbd',
    build_statuses: [],
    is_active: true,
    flag: hasBuild | hasGameBinary | (smart ? hasSmartBuild : 0),
    branch_name: version.branch_name,
    engine_name: 'unrealengine',
    engine_version: '5.6',
    exe_size: stored[0]?.content.bytes ?? 0,
    pdb_size: 0,
    total_sessions: 0,
    release_notes: '',
    release_status: 'tbd',
    stream_ids: [],
    is_default: false,
    created_at: world.time(1),
    updated_at: world.time(1),
    ...options.row,
  }
  world.builds.push(row)
  const content = newBuildContent(world, row, game.id, {
    state: empty ? 'NOT_FOUND' : 'AVAILABLE',
    files: stored,
    entryPoint: isPlayable ? program.entryPoint : (stored[0]?.path ?? ''),
    launchArguments: isPlayable ? program.launchArguments : '',
    ...options.content,
  })
  return { id, row, content, files: Object.fromEntries(stored.map((file) => [file.path, file.content])) }
}

/** Adds the data of the build services for a build. Without files, the build counts as not uploaded yet. */
export function newBuildContent(
  world: World,
  build: { id: string; game_version_name?: string },
  gameId: string,
  details: Partial<BuildContent> = {},
): BuildContent {
  // `details` comes last and wins over the defaults. Version '1.0' and an id starting with
  // '12345678' give the display version '1.0-12345678'.
  const content: BuildContent = {
    buildId: build.id,
    gameId,
    infoId: world.newId(`build info ${build.id}`),
    displayVersion: `${build.game_version_name ?? 'build'}-${build.id.slice(0, 8)}`,
    state: 'NOT_FOUND',
    files: [],
    obsoleteFiles: [],
    entryPoint: '',
    launchArguments: '',
    blockSize: 64 * 1024,
    manifestForm: 2,
    updatedAt: world.time(),
    ...details,
  }
  world.contents.set(build.id, content)
  return content
}

/**
 * With one program file, a count of 3 adds Data001 and Data002. A count below the number of
 * program files adds nothing and removes nothing.
 */
function countedFiles(program: PlayableGame, count: number, bytes: number): Record<string, FileSource> {
  const files = { ...program.files }
  const dataCount = count - Object.keys(program.files).length
  for (let number = 1; number <= dataCount; number++) {
    files[`Content/Data${String(number).padStart(3, '0')}.pak`] = bytes
  }
  return files
}

/**
 * Text is the literal content, a number is a size to generate from the seed, and finished content,
 * such as a changed copy of another file, passes through.
 */
function intoContent(seed: string, source: FileSource): Content {
  if (typeof source === 'string') return given(source)
  return typeof source === 'number' ? generated(seed, source) : source
}
