import { expect, test } from 'vitest'

import type { MentionSymbol } from '../../../shared/text/mentions.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { startScreenTest } from '../testing/screen-test.tsx'
import { useMentionSearch } from './assistant.ts'

interface FoundProps {
  gameId: string
  type: MentionSymbol
  query: string
}

function Found({ gameId, type, query }: FoundProps) {
  const { data, isFetching } = useAnswer(useMentionSearch(), { namespace: 'northlight', gameId, type, query })
  return <p>{isFetching ? 'Searching' : data.map(({ id, label }) => `${label}: ${id}`).join(', ')}</p>
}

test("people and things to mention are found by a part of their name, with the id that the assistant's tools expect", async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const build = comet.version('1.0').build({ platform: 'linux', name: '' })
  const crash = comet.crash('Hull\nreleased', { build })
  const channel = comet.channel('Nightly')
  const writers = studio.world.group('Brand writers', [ada])
  const { platform_id: platformId, game_version_id: versionId } = build.row

  const finds = async (type: MentionSymbol, query: string, found: string) => {
    const page = await open(<Found key={type} gameId={comet.id} type={type} query={query} />, { as: ada })
    await page.seesNot('Searching')
    await page.sees(found)
  }
  await finds('@', 'BRAND', `Ada Brandt: ${ada.userId}, Brand writers: ${writers.id}`)
  await finds('#', 'night', `Nightly: ${channel.id}`)
  await finds('$', '', `1.0 | ${build.id.split('-')[0]}: versionId:${versionId},buildId:${build.id}`)
  await finds('*', 'LINUX', `Linux (x64): id:${platformId},name:linux`)
  await finds(
    '!',
    'hull',
    `Hullreleased: versionId:${versionId},issueId:${crash.issueId},eventId:${crash.events[0]!.id}`,
  )

  studio.faults.every('GET *users/search', { status: 403 })
  await finds('@', 'brand', `Brand writers: ${writers.id}`)
  expect(document.body.textContent).not.toContain('Ada')
})
