import { useEffect } from 'react'

import { UICustomizationHelper, useUICustomization } from '../../foundation/customization/customization.tsx'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { diagnosticLogProxy } from '../../foundation/proxies/proxies.ts'
import { WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import { Button, ButtonSize, ButtonVariant } from '../../widgets/corelib/button.tsx'
import { EmptyState, FailedState, LoadingState, Note, SectionHead } from '../../widgets/screen/screen.ts'
import { DeviceCards } from '../kit/device-card.tsx'
import { findFailureWords } from '../kit/failure-words.ts'
import { AddDevkit, DevkitCards } from './devkit-cards.tsx'
import { usePS5Devkits, usePS5Tools } from './devkits.ts'
import type { PS5Devkits } from './devkits.ts'

/** The tab of the Devices page. */
export function PS5DevicesPage() {
  const { phase } = usePS5Tools()
  if (phase === 'asking') return <LoadingState />
  return phase === 'missing' ? <ToolsMissing /> : <Devkits />
}

function ToolsMissing() {
  const desktopAppName = ` ${UICustomizationHelper.renderProductLabel(useUICustomization())}`
  return (
    <EmptyState
      picture={<WarningOutlineIcon size={24} />}
      title={t('ps5Manager.warning.title')}
      message={<RichText i18nKey="ps5Manager.warning.description" values={{ desktopAppName }} />}
    />
  )
}

function Devkits() {
  const devkits = usePS5Devkits()
  const { list, failure, refresh } = devkits
  useEffect(() => void diagnosticLogProxy.writeLog('Open PS5Manager Page'), [])
  return (
    <>
      <SectionHead
        note={
          list && failure && <Note type="warning">The list is out of date: {findFailureWords(failure)}</Note>
        }
        right={<DiscoverButton devkits={devkits} />}
      >
        PS5 Devkit Manager
      </SectionHead>
      {list ? (
        <DeviceCards>
          <DevkitCards devkits={devkits} devices={list} />
          <AddDevkit devkits={devkits} />
        </DeviceCards>
      ) : failure ? (
        <FailedState
          title="Unable to procure device list"
          message={findFailureWords(failure)}
          onRefresh={() => void refresh()}
        />
      ) : (
        <LoadingState />
      )}
    </>
  )
}

/** Takes in all devkits of the network. */
function DiscoverButton({ devkits: { isDiscovering, discover } }: { devkits: PS5Devkits }) {
  const notify = useNotify()
  async function start(): Promise<void> {
    if (!(await discover())) notify.warn('The devkits of the network could not be added')
  }
  return (
    <Button
      buttonVariant={ButtonVariant.secondary}
      buttonSize={ButtonSize.small}
      isLoading={isDiscovering}
      loadingLabel="Discovering Devkits"
      onClick={() => void start()}
    >
      Discover Devkits
    </Button>
  )
}
