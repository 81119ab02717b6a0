import { expect, onTestFinished, test } from 'vitest'

import type { Game } from '../../../shared/api/games/records.ts'
import type { OnboardingState } from '../../../shared/api/tenant-manager/records.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { startStudio } from '../../../studio/studio.ts'
import { admitPage } from '../testing/main-process.ts'
import { OnboardingInfo } from './onboarding-info.ts'

async function startTenant(state: OnboardingState) {
  const studio = await startStudio()
  onTestFinished(() => studio.stop())
  admitPage(studio)
  const ada = studio.world.member('Ada Brandt', 'admin')
  tenantOf(studio.world).status.onboarding_state = state
  const { urls } = studio.apiParam()
  const apiAsyncParam = APIAsyncParam.provideBaseUrlAndSession({ urls, session: studio.signIn(ada) })
  const info = OnboardingInfo.make({ apiAsyncParam, namespace: ada.namespace })
  return { studio, info }
}

test('a studio that is uploading its first build can share a channel of its oldest game', async () => {
  const { studio, info } = await startTenant('BUILD_UPLOADING')
  expect(info.determineMainPageToBeShown()).toBeNull()
  const reading = info.fetchTenantStatus()
  expect([info.fetchTenantStatus(), info.determineMainPageToBeShown()]).toEqual([null, 'LOADING'])
  await reading
  expect([info.getFetchError(), info.getShareableChannelId()]).toEqual([null, null])

  const channel = studio.world.game('Comet').channel('Nightly')
  studio.world.game('Harbor Lights').channel('Daily')
  studio.faults.next('GET /channel/*', { status: 403 })
  await info.fetchTenantStatus()
  expect(info.determineMainPageToBeShown()).toBe('ERROR')
  await info.fetchTenantStatus()
  expect([info.determineMainPageToBeShown(), info.getShareableChannelId()]).toEqual([
    'ONBOARDING',
    channel.id,
  ])
})

test('whether a studio has a header is decided once, and a failed update changes nothing', async () => {
  const { studio, info } = await startTenant('HEADER_DISMISSED')
  await info.fetchTenantStatus()
  studio.faults.next('PATCH *', { status: 403 })
  await info.updateOnboardingState('ONBOARDING_START')
  expect(info.getUpdateError()).not.toBeNull()
  expect(info.determineMainPageToBeShown()).toBe('MAIN_PROPER')
  await info.updateOnboardingState('ONBOARDING_START')
  expect([info.getUpdateError(), info.determineMainPageToBeShown()]).toEqual([null, 'ONBOARDING'])
  expect(info.getHeaderAndDismissBackendHeader()).toBe(false)
})

test('what one screen leaves for another can be taken only once', async () => {
  const { info } = await startTenant('ONBOARDING_FINISH')
  const game = { id: 'comet' } as Game
  info.pushHelpMenuTrigger()
  info.pushAutoSelectGameTrigger(game)
  expect([info.popHelpMenuTrigger(), info.popHelpMenuTrigger()]).toEqual([true, false])
  expect([info.getCreatedGame(), info.getCreatedGame()]).toEqual([game, null])
})
