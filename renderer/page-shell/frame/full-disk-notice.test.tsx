import { expect, test } from 'vitest'

import { text } from '../../../shared/core/codec.ts'
import { prepareDiskTroubles } from '../../../test/harness/killable-hub/disk-troubles.ts'
import { keptByMember } from '../../foundation/state/state.ts'
import { shortenPauses, startScreenTest } from '../testing/screen-test.tsx'

const NOTICE = 'Your drive is full.'

test('a full drive causes a single notice, however many saves fail, until there is room again', async () => {
  shortenPauses(10_000)
  const disk = await prepareDiskTroubles()
  const { studio, hub, open } = await startScreenTest()
  const { sees, seesNot } = await open(<p>Home</p>, { as: studio.world.member('Ada Brandt') })
  const save = (name: string) => keptByMember(name, text).save('ada', 'x')
  const fill = () => disk.refuse({ folder: hub.userDataDir, changes: Infinity, code: 'ENOSPC' })
  await sees('Home')

  fill()
  expect(await Promise.all(['one', 'two'].map(save))).toEqual([false, false])
  await sees(NOTICE)
  expect(document.body.textContent.split(NOTICE)).toHaveLength(2)

  disk.refuse({ folder: '', changes: 0, code: '' })
  await seesNot(NOTICE)
  expect(await save('one')).toBe(true)
})
