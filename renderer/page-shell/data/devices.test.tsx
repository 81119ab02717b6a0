import { useQueryClient } from '@tanstack/react-query'
import { expect, test } from 'vitest'

import { addDeviceGroup, addDevices } from '../../../studio/services/devices.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { Button } from '../../widgets/screen/screen.ts'
import { startScreenTest } from '../testing/screen-test.tsx'
import { useDeleteDevice, useDeviceGroupList, useDeviceList } from './devices.ts'

function Shelf({ platformType }: { platformType: number }) {
  const { namespace } = useMember()
  const client = useQueryClient()
  const notify = useNotify()
  const { data: devices = [] } = useDeviceList({ namespace, platformType })
  const { data: groups = [] } = useDeviceGroupList({ namespace })
  const { mutate } = useDeleteDevice()
  const readAgain = async () => {
    for (const { key } of [useDeviceList, useDeviceGroupList])
      await client.invalidateQueries({ queryKey: key })
  }
  function deleteLast() {
    const { id, name } = devices.at(-1)!
    void mutate({ namespace, deviceId: id, name }, { onSuccess: readAgain, onError: notify.failure })
  }
  return (
    <>
      <p>{`${devices.length} devices, ${groups.map(({ total_members }) => total_members).join()} in groups`}</p>
      <Button disabled={devices.length === 0} onClick={deleteLast}>
        Delete the last
      </Button>
    </>
  )
}

test('a list of devices with several pages is loaded completely, and refused changes show the reason', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const devices = addDevices(studio.world, 'ps5', 45)
  addDeviceGroup(studio.world, 'Soak', devices)
  const page = await open(<Shelf platformType={devices[0]!.platform_id} />, { as: ada })
  await page.sees('45 devices, 45 in groups')
  const asked = studio.requests.filter(({ path }) => path.includes('device')).map(({ query }) => query)
  expect(asked).toContainEqual({ platformType: String(devices[0]!.platform_id) })
  expect(asked).toContainEqual({})

  studio.faults.next('DELETE *', { status: 409, body: { errorCode: 1, errorMessage: 'It runs a soak test' } })
  await page.press('Delete the last')
  await page.sees('It runs a soak test')
  await page.press('Delete the last')
  await page.sees('44 devices, 44 in groups')
})
