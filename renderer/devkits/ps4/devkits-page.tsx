import { useEffect } from 'react'

import { diagnosticLogProxy } from '../../foundation/proxies/proxies.ts'
import { t } from '../../texts/texts.ts'
import { LoadingState } from '../../widgets/screen/screen.ts'
import { DevkitList } from '../kit/devkit-list.tsx'
import { InstallTools } from '../kit/missing-tools.tsx'
import { AddDevkit, DevkitCards } from '../playstation/devkit-cards.tsx'
import { usePS4Devkits, usePS4Tools } from './devkits.ts'

/** The PS4 tab of the Devices page. */
export function PS4ManagerPage() {
  const { phase } = usePS4Tools()
  if (phase === 'asking') return <LoadingState />
  if (phase === 'ready') return <Devkits />
  return <InstallTools title={t('ps4Manager.warning.title')} hint="ps4Manager.warning.description" />
}

function Devkits() {
  const devkits = usePS4Devkits()
  useEffect(() => void diagnosticLogProxy.writeLog('Open PS4Manager Page'), [])
  return (
    <DevkitList title="PS4 Devkit Manager" devkits={devkits} loading="Loading PS4 Devkit...">
      {(list) => (
        <>
          <DevkitCards devkits={devkits} list={list} texts={{ connecting: 'Connecting...' }} />
          <AddDevkit devkits={devkits} />
        </>
      )}
    </DevkitList>
  )
}
