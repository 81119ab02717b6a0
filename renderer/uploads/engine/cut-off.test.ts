import { beforeEach, expect, test, vi } from 'vitest'

import { FILES, patience, startUploads } from '../testing/upload-desk-test.ts'

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))

/** Ends a page at each of its requests in turn, once with the request sent and once without. */
test.each([
  ['to a new track, interrupted by a reload,', true, false],
  ['to a track with a build, interrupted by a reload,', false, false],
  ['to a new track, interrupted by the end of the hub,', true, true],
])('an upload %s arrives whole or leaves nothing', async (_, isNew, isToolGone) => {
  const uploads = await startUploads({ speed: 500 })
  const { studio, tool, openPage, input, channel, build, noneIsKept, delivered } = uploads
  const { world } = studio
  const first = build({ name: 'First' })
  const desktop = channel.track('Desktop', first)

  async function cutOff(name: string, atRequest: number, isSent: boolean): Promise<boolean> {
    const directive = isNew
      ? ({ type: 'new', name, channelId: channel.id } as const)
      : ({ type: 'existing', data: desktop.row } as const)
    const versionId = isNew ? undefined : first.row.game_version_id
    const before = [world.versions, world.tracks, world.builds].map(({ length }) => length)
    if (isToolGone) await tool.order({ command: 'upload', afterFiles: 1, end: 'killed' })
    const page = openPage({ atRequest, isSent })
    const task = page.start(input({ versionString: name, channelDirective: directive, versionId }))!
    const isCutOff = await Promise.race([page.hasEnded.then(() => true), task.ended.then(() => false)])
    const next = openPage()
    await next.resume()
    await vi.waitFor(() => expect(next.isAnyRunning()).toBe(false), patience)
    await noneIsKept()

    const made = [world.versions, world.tracks, world.builds].map(({ length }, at) => length - before[at]!)
    const files = delivered(isNew ? name : 'Desktop')
    const isWhole = files['Comet.exe'] === FILES['Comet.exe']
    expect([name, ...made]).toEqual([name, ...(isWhole ? (isNew ? [1, 1, 1] : [0, 0, 1]) : [0, 0, 0])])
    if (isWhole) expect(files).toEqual(FILES)
    else expect(desktop.row.builds[0]!.build_id).toBe(first.id)
    // Puts the studio back for the next run.
    if (!isNew) {
      world.builds = [first.row]
      desktop.row.builds = desktop.row.builds.filter(({ build_id }) => build_id === first.id)
    }
    return isCutOff
  }
  for (const isSent of [true, false]) {
    for (let at = 1; await cutOff(`${at} ${isSent}`, at, isSent); at++);
  }
})

test('an empty build leaves the track that it was given to, whenever the hub ends', async () => {
  const { tool, openPage, input, channel, build, noneIsKept } = await startUploads({ speed: 500 })
  const first = build({ name: 'First' })

  async function cutOff(atRequest: number): Promise<boolean> {
    const { row } = channel.track(`Desktop ${atRequest}`, first)
    await tool.order({ command: 'upload', afterFiles: 1, end: 'killed' })
    const page = openPage({ atRequest, isSent: true })
    const channelDirective = { type: 'existing', data: row } as const
    const task = page.start(input({ channelDirective, existingBuild: build({ empty: true }).row }))!
    const isCutOff = await Promise.race([page.hasEnded.then(() => true), task.ended.then(() => false)])
    const next = openPage()
    await next.resume()
    await vi.waitFor(() => expect(next.isAnyRunning()).toBe(false), patience)
    await noneIsKept()
    expect([atRequest, row.builds[0]!.build_id]).toEqual([atRequest, first.id])
    return isCutOff
  }
  for (let at = 1; await cutOff(at); at++);
})
