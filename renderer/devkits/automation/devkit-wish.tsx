import { useId } from 'react'

import {
  DevkitSelection,
  makeWish,
  NoDevkitRegistered,
  NoGDK,
  useAutomationTrackPersistor,
  WishGroup,
} from '../../installation-orchestration/automation/automation.ts'
import type {
  DevkitWishProps,
  TrackAutomation,
} from '../../installation-orchestration/automation/automation.ts'
import { t } from '../../texts/texts.ts'
import { InfoTooltipIcon, Radio, ScrollTable, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { Cell, Head, Row } from '../kit/select-devkit-dialog.tsx'
import { receiversOf } from './receivers.ts'
import type { Receiver, Receivers } from './receivers.ts'

/** The part of the form for automatic updates that chooses a devkit for new builds. */
export function DevkitWishPart(props: DevkitWishProps) {
  const { platformName, wish, change } = props
  const useReceivers = receiversOf[platformName]
  if (!useReceivers) return null
  const isIos = platformName === 'ios'
  return (
    <WishGroup
      label={
        isIos
          ? t('ConfigsAutoConsole.autoDeploy.option.autoDeploy')
          : t('ConfigsAutoConsole.autoDeploy.option.autoDeployAndPlay')
      }
      checked={wish?.autoDeploy ?? false}
      disabled={!wish}
      onChange={(isWanted) => {
        if (!wish) return
        if (!isWanted) change(makeWish(platformName))
        else change({ ...wish, autoDeploy: true, devkitAddress: '', devkitName: '', autoPlay: !isIos })
      }}
    >
      {wish?.autoDeploy && <DevkitChoice {...props} wish={wish} useReceivers={useReceivers} />}
    </WishGroup>
  )
}

interface DevkitChoiceProps extends DevkitWishProps {
  wish: TrackAutomation & { autoDeploy: true }
  /** A hook, so it must not change between renders. */
  useReceivers(): Receivers
}

function DevkitChoice({ platformName, wish, saved, change, useReceivers }: DevkitChoiceProps) {
  const { phase, list } = useReceivers()
  const wishes = useAutomationTrackPersistor()?.trackInstallationAutomationConfigsMap ?? {}
  const isIos = platformName === 'ios'
  const { devkitAddress: chosen, devkitName } = wish

  const isUsed = (address: string) =>
    saved?.devkitAddress !== address &&
    Object.values(wishes).some(({ devkitAddress }) => devkitAddress === address)

  /** The first click clears the current choice, and the next one chooses another devkit. */
  function choose({ address, name }: Receiver): void {
    const next = chosen === '' ? { address, name } : { address: '', name: '' }
    change({ ...wish, devkitAddress: next.address, devkitName: next.name })
  }
  function drawList() {
    if (phase === 'missing') return <NoGDK />
    if (!list) return <ThreeDotsLoading />
    // The chosen devkit may be out of reach at the moment.
    const isListed = chosen === '' || list.some(({ address }) => address === chosen)
    const all = isListed ? list : [...list, { address: chosen, name: devkitName }]
    if (all.length === 0) return <NoDevkitRegistered isIos={isIos} />
    return (
      <ScrollTable
        tableHead={() => (
          <tr>
            <Head style={{ width: 40 }} />
            <Head>{isIos ? 'Device ID (UDID)' : 'IP Address'}</Head>
          </tr>
        )}
        tableContent={() =>
          all.map((receiver) => (
            <ReceiverRow
              key={receiver.address}
              address={receiver.address}
              isChosen={receiver.address === chosen}
              isUsed={isUsed(receiver.address)}
              onChoose={() => choose(receiver)}
            />
          ))
        }
      />
    )
  }
  return <DevkitSelection active body={drawList()} />
}

interface ReceiverRowProps {
  address: string
  isChosen: boolean
  /** Builds of another track go to this devkit. */
  isUsed: boolean
  onChoose(): void
}

function ReceiverRow({ address, isChosen, isUsed, onChoose }: ReceiverRowProps) {
  const tooltipId = useId()
  return (
    <Row isChosen={isChosen}>
      <Cell>
        <Radio name={address} checked={isChosen} disabled={isUsed} onClick={onChoose} />
      </Cell>
      <Cell>
        <code>{address}</code>
        {isUsed && (
          <>
            {' '}
            {t('autoDeploy.usedDevice.label')}{' '}
            <InfoTooltipIcon tooltipId={tooltipId} size={16} content={t('autoDeploy.usedDevice.tooltip')} />
          </>
        )}
      </Cell>
    </Row>
  )
}
