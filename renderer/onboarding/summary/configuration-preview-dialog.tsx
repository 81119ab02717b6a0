import type { BuildStatus } from '../../../shared/api/builds/records.ts'
import { useDialogTitleId } from '../../foundation/overlay/overlay.ts'
import { platformHelper } from '../../foundation/platforms/platforms.ts'
import { CloseIcon, RefreshIcon } from '../../icons/app/app-icons.ts'
import {
  CloudDownloadOutlinedIcon,
  FeatureIcon,
  LineChartOutlinedIcon,
  PlayersIcon,
  PlusIcon,
  SettingIcon,
  ShareIcon,
} from '../../icons/core/core-icons.ts'
import {
  GameInstallation,
  GameInstallationBuildDetailInfoItem,
  GameInstallationBuildStatus,
  GameInstallationChannelName,
  GameInstallationDownloadButton,
  GameInstallationPlatformInfo,
} from '../../installation/installation.ts'
import { ChannelVisibilityIcon } from '../../page-shell/channel-visibility.tsx'
import {
  SidebarCollapse,
  SidebarDivider,
  SidebarGroupName,
  SidebarItem,
} from '../../page-shell/sidebar/sidebar-parts.tsx'
import { t } from '../../texts/texts.ts'
import { Button, Dialog, PageTitle, TabHead, TabLink } from '../../widgets/screen/screen.ts'
import { generateBuildNameConvention } from '../plan/build-names.ts'
import { generateChannelAndTrackInfo } from '../plan/channel-plan.ts'
import type { PlannedChannel, PlannedTrack } from '../plan/channel-plan.ts'
import type { SetupGameFormState } from '../plan/setup-form.ts'
import styles from './configuration-preview.module.css'

const nothing = () => {}

const samples: readonly BuildStatus[] = [
  ['Audio', '#A61D24'],
  ['Graphic', '#873800'],
  ['Lighting', '#2F54EB'],
  ['Levels', '#306317'],
].map(([name = '', colour = '']) => ({ id: name, name, cli_option: name, colour, is_default: false }))

const SAMPLE_BYTES = 100_000_000
const SAMPLE_MEMBERS = 2

const privately = <ChannelVisibilityIcon channel={{ public: false }} size={16} />

interface ConfigurationPreviewDialogProps {
  state: SetupGameFormState
  onClose(): void
}

/** A picture of the first channel, as the hub will show it. None of its controls work; a long one scrolls. */
export function ConfigurationPreviewDialog({ state, onClose }: ConfigurationPreviewDialogProps) {
  const { channelAndTrackInfo } = generateChannelAndTrackInfo(state, platformHelper.getPlatformName)
  return (
    <Dialog
      className={styles.dialog}
      dialogHeader={<Head onClose={onClose} />}
      dialogBody={
        <div className={styles.frame}>
          <Sidebar channels={channelAndTrackInfo} />
          <Channel channel={channelAndTrackInfo[0]} state={state} />
        </div>
      }
    />
  )
}

const Head = ({ onClose }: Pick<ConfigurationPreviewDialogProps, 'onClose'>) => (
  <header className={styles.head}>
    <div>
      <h2 id={useDialogTitleId()}>{t('onboarding.setupWizardGame.configurationPreview.title')}</h2>
      <p>{t('onboarding.setupWizardGame.configurationPreview.description')}</p>
    </div>
    <Button buttonVariant="text" icon={<CloseIcon size={16} />} onClick={() => onClose()}>
      {t('common.close')}
    </Button>
  </header>
)

const Sidebar = ({ channels }: { channels: readonly PlannedChannel[] }) => (
  <div className={styles.sidebar} inert>
    <b>
      <SidebarItem path="" name="Discover" icon={<FeatureIcon size={16} />} />
    </b>
    <SidebarDivider />
    <SidebarCollapse
      isOpen
      name={t('onboarding.setupWizardGame.configurationPreview.sidebar.distribution')}
      totalSidebarItem={channels.length}
      rightComponent={<PlusIcon size={16} />}
      toggleOpen={nothing}
    >
      {channels.map(({ channelName }, at) => (
        <SidebarItem key={channelName} path="" name={channelName} icon={privately} isSelected={at === 0} />
      ))}
    </SidebarCollapse>
    <SidebarDivider />
    <SidebarCollapse
      isOpen
      name={t('onboarding.setupWizardGame.configurationPreview.sidebar.playtest')}
      totalSidebarItem={1}
      toggleOpen={nothing}
    >
      <SidebarGroupName
        name={t('onboarding.setupWizardGame.configurationPreview.sidebar.playtest.upcoming')}
        indicator={<i className={styles.upcoming} />}
      />
      <SidebarItem path="" name="Weekly Playtest" icon={privately} />
    </SidebarCollapse>
    <SidebarDivider />
  </div>
)

interface ChannelProps {
  channel: PlannedChannel | undefined
  state: SetupGameFormState
}

const Channel = ({ channel, state }: ChannelProps) => (
  <div className={styles.channel}>
    <div inert>
      <PageTitle
        title={
          <>
            <ChannelVisibilityIcon channel={{ public: true }} size={20} />
            <span className={styles.name}>{channel?.channelName}</span>
          </>
        }
        right={
          <>
            <Button buttonVariant="secondary" icon={<SettingIcon size={16} />} />
            <Button buttonVariant="secondary" icon={<ShareIcon size={16} />} />
            <Button buttonVariant="secondary" icon={<PlayersIcon size={16} />}>
              {t('onboarding.setupWizardGame.configurationPreview.totalSubscriber', {
                total: SAMPLE_MEMBERS,
                count: SAMPLE_MEMBERS,
              })}
            </Button>
            <span className={styles.bar} />
            <Button buttonVariant="icon" iconBorder={false} icon={<RefreshIcon size={16} />} />
          </>
        }
        bottom={
          <TabHead>
            <TabLink
              isActive
              tabId="tracks"
              text={
                <>
                  <CloudDownloadOutlinedIcon size={16} />
                  {t('onboarding.setupWizardGame.configurationPreview.tab.tracks')}
                </>
              }
            />
            <TabLink
              tabId="statistics"
              text={
                <>
                  <LineChartOutlinedIcon size={16} />
                  {t('onboarding.setupWizardGame.configurationPreview.tab.statistics')}
                </>
              }
            />
          </TabHead>
        }
      />
    </div>
    <div role="group" aria-label="Tracks" className={styles.tracks} tabIndex={0}>
      {channel?.track.map((track) => (
        <div key={track.trackName} inert>
          <TrackCard track={track} state={state} />
        </div>
      ))}
    </div>
  </div>
)

const TrackCard = ({ track, state }: { track: PlannedTrack; state: SetupGameFormState }) => (
  <GameInstallation
    headerContent={<GameInstallationChannelName track={{ id: track.trackName, name: track.trackName }} />}
    platformInfoSection={<GameInstallationPlatformInfo platformName={track.platform} />}
    buildTagInfoSection={<GameInstallationBuildStatus isBuildTagCollapse buildStatuses={samples} />}
    actionsSection={<GameInstallationDownloadButton appSize={SAMPLE_BYTES} onClick={nothing} />}
    buildDetailSection={
      <>
        <GameInstallationBuildDetailInfoItem label="Version" value="0.0.1" />
        <GameInstallationBuildDetailInfoItem
          label="Build"
          value={generateBuildNameConvention({
            buildNameConvention: state.buildNamingConvention,
            platform: track.platform,
            configuration: track.configuration,
          })}
        />
      </>
    }
  />
)
