import { useEffect } from 'react'

import { diagnosticLogProxy } from '../../foundation/proxies/proxies.ts'
import { useFeatureFlag } from '../../page-shell/hooks/feature-flag.ts'
import { t } from '../../texts/texts.ts'
import { LoadingState, SectionHead } from '../../widgets/screen/screen.ts'
import { DevkitList } from '../kit/devkit-list.tsx'
import { DiscoverButton } from '../kit/discover-button.tsx'
import { InstallTools } from '../kit/missing-tools.tsx'
import { AddDevkit, DevkitCards } from '../playstation/devkit-cards.tsx'
import type { ConsoleDevkit } from '../playstation/devkits.ts'
import { RegisteredDevices } from '../registry/registered-devices.tsx'
import { usePS5Devkits, usePS5Tools } from './devkits.ts'
import { LocalGroups } from './local-groups.tsx'
import { usePS5PlatformId } from './platform-id.ts'
import { useLocalDevices } from './use-local-devices.ts'

/**
 * The PS5 tab of the Devices page. If builds can go to several devkits at once, it also shows the studio's registered
 * devices.
 */
export function PS5ManagerPage() {
  const { isEnabledFeatureMultipleDevice: hasSeveral } = useFeatureFlag()
  return (
    <>
      <LocalDevkits hasSeveral={hasSeveral} />
      {hasSeveral && <Registry />}
    </>
  )
}

function Registry() {
  const devkits = usePS5Devkits()
  const platformId = usePS5PlatformId()
  const local = useLocalDevices(devkits, platformId)
  const isReady = devkits.list !== undefined && platformId !== undefined
  return <RegisteredDevices platformId={platformId} local={isReady ? local : null} />
}

function LocalDevkits({ hasSeveral }: { hasSeveral: boolean }) {
  const { phase } = usePS5Tools()
  if (phase === 'asking') return <LoadingState />
  if (phase === 'ready') return <Devkits hasSeveral={hasSeveral} />
  return (
    <>
      {hasSeveral && <SectionHead>{headingOfLocal}</SectionHead>}
      <InstallTools title={t('ps5Manager.warning.title')} hint="ps5Manager.warning.description" />
    </>
  )
}

const headingOfLocal = t('ps5Manager.localDevice.title')
const textsOfLocal = {
  setDefault: t('ps5Manager.localDevice.setDefault'),
  sdkVersion: t('ps5Manager.sdkVersion'),
}

function Devkits({ hasSeveral }: { hasSeveral: boolean }) {
  const devkits = usePS5Devkits()
  useEffect(() => void diagnosticLogProxy.writeLog('Open PS5Manager Page'), [])
  return (
    <DevkitList
      title={hasSeveral ? headingOfLocal : 'PS5 Devkit Manager'}
      right={<DiscoverButton {...devkits} />}
      devkits={devkits}
    >
      {(list) => (
        <>
          {hasSeveral && <AddDevkit devkits={devkits} />}
          {hasSeveral && <LocalGroups devkits={devkits} />}
          <DevkitCards
            devkits={devkits}
            list={hasSeveral ? list.toSorted(byText) : list}
            {...(hasSeveral && { texts: textsOfLocal })}
            triesMeanwhile
          />
          {!hasSeveral && <AddDevkit devkits={devkits} />}
        </>
      )}
    </DevkitList>
  )
}

const byText = (one: ConsoleDevkit, other: ConsoleDevkit) => one.address.localeCompare(other.address)
