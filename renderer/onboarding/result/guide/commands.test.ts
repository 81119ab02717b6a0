import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type { ChannelDetail } from '../../../../shared/api/channels/records.ts'
import type { Configuration } from '../../plan/setup-form.ts'
import { buildLines, textOfCommand, versionLine } from './commands.ts'
import type { Guided } from './commands.ts'

beforeEach(() => void vi.setSystemTime(new Date(2025, 2, 5)))
afterEach(() => void vi.useRealTimers())

const channel = (name: string, ...tracks: string[]) => ({
  channel: { id: name, name } as ChannelDetail,
  tracks: tracks.map((track) => ({ id: `${name}/${track}`, name: track, platform_id: 1 })),
})

const byPlatform: Guided = {
  namespace: 'blankpage',
  apiKey: 'k3y',
  scms: 'GIT',
  buildNameConvention: ['VERSION', 'PLATFORM', 'CONFIGURATION'],
  channelTracklist: [channel('Windows', 'DEBUG', 'RELEASE'), channel('Xbox One (GDK)', 'DEBUG', 'RELEASE')],
  isChannelGroupByPlatform: true,
}
const byConfiguration: Guided = {
  ...byPlatform,
  channelTracklist: [
    channel('DEBUG', 'Windows', 'Xbox One (GDK)'),
    channel('RELEASE', 'Windows', 'Xbox One (GDK)'),
  ],
  isChannelGroupByPlatform: false,
}

test('the commands can be run as copied, except for the parts in angle brackets', () => {
  const lines = buildLines(byPlatform, { platform: 'windows', configuration: 'RELEASE' })
  expect([versionLine(byPlatform), ...Object.values(lines)].map(textOfCommand)).toEqual([
    '.\\nimbrelcli.exe version add --name abc1234 --namespace blankpage --apikey k3y --game-engine <your_game_engine_path> --game-project <your_game_project_path> ',
    '.\\nimbrelcli.exe build register --platform-name windows --platform-arch x64 --namespace blankpage --apikey k3y',
    '.\\nimbrelcli.exe build add-metadata --key --build-name 0.0.1-windows-release --namespace blankpage --apikey k3y',
    '.\\nimbrelcli.exe build upload-binaries --entry-point <game_executable_name> --game-archive <game_archive_path> --namespace blankpage --apikey k3y --game-engine <your_game_engine_path> --game-project <your_game_project_path> ',
    '.\\nimbrelcli.exe track update-head --track-id Windows/RELEASE --build-id <build_id> --version-id <version_id> --namespace blankpage --apikey k3y',
  ])
})

test('without a key, its place in the command stays empty', () => {
  const line = textOfCommand(versionLine({ ...byPlatform, apiKey: '' }))
  expect(line).toContain(' --apikey  --game-engine ')
})

test.each<[string, Guided, string, Configuration | undefined, string]>([
  ['channels by platform', byPlatform, 'xboxonegdk', 'RELEASE', 'Xbox One (GDK)/RELEASE'],
  ['channels by platform', byPlatform, 'xboxonegdk', undefined, 'Xbox One (GDK)/DEBUG'],
  ['channels by configuration', byConfiguration, 'xboxonegdk', 'RELEASE', 'RELEASE/Xbox One (GDK)'],
  ['channels by configuration', byConfiguration, 'xboxonegdk', undefined, 'DEBUG/Xbox One (GDK)'],
  ['channels that do not exist', byPlatform, 'ps5', 'DEBUG', ''],
])(
  'with %s, the command for a build contains the right track',
  (_, guided, platform, configuration, track) => {
    expect(textOfCommand(buildLines(guided, { platform, configuration }).assign)).toContain(
      `--track-id ${track} --build`,
    )
  },
)
