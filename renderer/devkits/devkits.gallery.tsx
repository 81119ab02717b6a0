/** The components that the platforms' screens share, in typical states. */
import type { ReactNode } from 'react'

import { ProsperoCtrlPackageListUnknownError } from '../../shared/devkits/ps5/errors.ts'
import { Section } from '../gallery/sheet.tsx'
import { DeployButton, PlayStationPlayAndRedeployButton } from '../installation/card/deploy-buttons.tsx'
import { GameInstallation } from '../installation/card/game-installation.tsx'
import { GameInstallationPlatformInfo } from '../installation/card/line.tsx'
import { DeviceAddressCtaTip, LaunchArgumentTipV2 } from '../installation/card/tips.tsx'
import { DialogRootElement, Note, Property, StatusDot, TwoLines } from '../widgets/screen/screen.ts'
import { Stage } from '../widgets/stage.tsx'
import { AddDevkitDialog } from './kit/add-devkit-dialog.tsx'
import { DefaultBadge, DevkitBadge, StateBadges } from './kit/badges.tsx'
import {
  CardWaits,
  DeployNotice,
  DevkitFailure,
  GameStops,
  NextStep,
  NothingListed,
  OtherDevkitsButton,
  RunningNotice,
  SharedRoom,
} from './kit/card-middle.tsx'
import { AddDeviceCard, DeviceCard, DeviceCards, WaitingDeviceCard } from './kit/device-card.tsx'
import { ForceConnectDialog } from './kit/force-connect-dialog.tsx'
import {
  AddressHead,
  Cell,
  ChoiceRow,
  ConnectingRow,
  Head,
  Row,
  SelectDevkitDialog,
  StatusHead,
} from './kit/select-devkit-dialog.tsx'
import { TwoBars } from './xbox/deploy-progress.tsx'

const nothing = () => {}

const Card = ({ children }: { children: ReactNode }) => (
  <GameInstallation
    isHere
    headerContent="Debug"
    platformInfoSection={<GameInstallationPlatformInfo platformName="ps5" />}
    actionsSection={children}
  />
)

const Dialogs = ({ height, children }: { height: number; children: ReactNode }) => (
  <Stage height={height}>
    {(element) => <DialogRootElement.Provide value={element}>{children}</DialogRootElement.Provide>}
  </Stage>
)

const address = (host: string, version: string) => (
  <>
    {host}
    <span>
      SDK Version: <b>{version}</b>
    </span>
  </>
)

const failure = ProsperoCtrlPackageListUnknownError.make({ exitCode: 1, stderr: 'The target is rebooting.' })
const tips = <LaunchArgumentTipV2 text="-lang=en -log" from="track" />

export default function DevkitsPage() {
  const row = { isDefault: false, onDefault: nothing, onConnect: nothing, onReconnect: nothing }
  return (
    <>
      <Section title="Devices">
        <DeviceCards>
          <DeviceCard
            name="Pier desk"
            isHere
            line={address('10.0.4.21', '10.00.00.40')}
            badges={<StateBadges connection="connected" isDefault isSettingDefault={false} />}
            foot={<StatusDot state="ok">Power ON</StatusDot>}
            menu="Remove Device"
          />
          <DeviceCard
            name="Lantern room, behind the second curtain"
            isHere={false}
            isBusy
            line={address('10.0.4.22', '-')}
            badges={<StateBadges connection="connecting" isDefault={false} isSettingDefault />}
            foot={<StatusDot state="none">Unknown</StatusDot>}
            menu="Remove Device"
          />
          <WaitingDeviceCard />
          <AddDeviceCard onClick={nothing} />
        </DeviceCards>
      </Section>
      <Section title="Devices with facts">
        <DeviceCards>
          <DeviceCard
            name="Sound booth"
            isHere
            line={
              <>
                Xbox Series X|S <b>10.0.4.66</b>
              </>
            }
            badges={<DevkitBadge isGood>ONLINE</DevkitBadge>}
            facts={
              <>
                <Property name="Console Version:">November 2026 / 10.0.26120.2213</Property>
                <Property name="Host:">10.0.4.66</Property>
              </>
            }
            menu="Remove Device"
          />
          <DeviceCard
            name="LM6P-20418-0117"
            isHere={false}
            isBusy
            line="Android - / API Level -"
            facts={<Property name="Status">offline</Property>}
          />
        </DeviceCards>
      </Section>
      <Section title="On a build's card">
        <div
          style={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(340px, 1fr))', gap: 12 }}
        >
          <Card>
            <Note type="warning">PS5 SDK (Prospero Tools) Unavailable</Note>
          </Card>
          <Card>
            <NextStep warning="No DevKit Console Available" action="Add Devkit" onClick={nothing} />
          </Card>
          <Card>
            <NextStep warning="Devkit not powered on" action="Power On" onClick={nothing}>
              <OtherDevkitsButton onClick={nothing} />
            </NextStep>
          </Card>
          <Card>
            <DeployButton ctaButtonTips={tips} />
            <OtherDevkitsButton onClick={nothing} />
          </Card>
          <Card>
            <DeployNotice>Deploying 10.0.4.21</DeployNotice>
          </Card>
          <Card>
            <RunningNotice target="10.0.4.21" onKill={nothing} />
          </Card>
          <Card>
            <PlayStationPlayAndRedeployButton onPlay={nothing} onRedeploy={nothing} ctaButtonTips={tips} />
            <OtherDevkitsButton onClick={nothing} />
          </Card>
          <Card>
            <DeployNotice percent={37}>Deploying</DeployNotice>
          </Card>
          <Card>
            <DevkitFailure title="Devkit Error!" failure={failure}>
              <OtherDevkitsButton onClick={nothing} />
            </DevkitFailure>
          </Card>
          <Card>
            <DeployNotice isQueued>Deploying 10.0.4.21</DeployNotice>
            <SharedRoom isShared>
              <DeployButton ctaButtonTips={<OtherDevkitsButton onClick={nothing} />} />
            </SharedRoom>
          </Card>
          <Card>
            <NothingListed title="iOS device unavailable" failure={failure} />
          </Card>
          <Card>
            <CardWaits />
          </Card>
          <Card>
            <DeployNotice isQueued>Deploying 10.0.4.61</DeployNotice>
            <SharedRoom isShared>
              <DeployButton ctaButtonTips={<DeviceAddressCtaTip address="10.0.4.61" />} />
            </SharedRoom>
          </Card>
          <Card>
            <TwoBars title="Deploying 10.0.4.61" launch={100} package={38} />
          </Card>
          <Card>
            <GameStops>Stopping 10.0.4.61</GameStops>
          </Card>
        </div>
      </Section>
      <Section title="Choosing a devkit">
        <Dialogs height={520}>
          <SelectDevkitDialog platformName="ps5" onClose={nothing}>
            <ConnectingRow {...row} address="10.0.4.21" connection="connected" isDefault />
            <ConnectingRow {...row} address="10.0.4.22" connection="connecting" />
            <ConnectingRow
              {...row}
              address="10.0.4.27"
              connection="none"
              isSettingDefault
              status={<DevkitBadge isGood>Available</DevkitBadge>}
            />
            <ConnectingRow {...row} address="10.0.4.31" connection="none" status="pharrowgate@PIER-07" />
          </SelectDevkitDialog>
        </Dialogs>
        <Dialogs height={520}>
          <SelectDevkitDialog
            platformName="ps5"
            onClose={nothing}
            tableHead={
              <>
                <AddressHead />
                <StatusHead />
                <Head />
              </>
            }
          >
            <ChoiceRow address="10.0.4.21" badges={<DefaultBadge />} onChoose={nothing} />
            <ChoiceRow
              address="10.0.4.27"
              badges={<DevkitBadge isGood>Available</DevkitBadge>}
              isChosen
              onChoose={nothing}
            />
            <ChoiceRow address="10.0.4.31" badges={<DevkitBadge>In use</DevkitBadge>} />
          </SelectDevkitDialog>
        </Dialogs>
      </Section>
      <Section title="Choosing a phone">
        <Dialogs height={300}>
          <SelectDevkitDialog title="Select Device to Deploy" info={null} tableHead={null} onClose={nothing}>
            <Row isChosen>
              <Cell>
                <TwoLines second="Android 16, API Level 36, Available Space 84.2 GB">
                  LM6P-20418-0093 <DevkitBadge isGood>Connected</DevkitBadge>
                </TwoLines>
              </Cell>
            </Row>
            <Row>
              <Cell>
                <TwoLines second="Android -, API Level -, Available Space -">
                  LM3-19922-4410 <DevkitBadge>Unauthorized</DevkitBadge>
                </TwoLines>
              </Cell>
            </Row>
          </SelectDevkitDialog>
        </Dialogs>
      </Section>
      <Section title="Adding and connecting">
        <Dialogs height={300}>
          <AddDevkitDialog known={[]} hasName onAdd={async () => null} onClose={nothing} />
        </Dialogs>
        <Dialogs height={240}>
          <ForceConnectDialog address="10.0.4.31" onConnect={nothing} onClose={nothing} />
        </Dialogs>
      </Section>
    </>
  )
}
