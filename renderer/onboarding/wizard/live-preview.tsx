/** Shows the game that the answers so far would make. */
import { useState } from 'react'
import type { ReactNode } from 'react'

import { platformHelper, PlatformSymbol } from '../../foundation/platforms/platforms.ts'
import { BuildIcon, MinimizeIcon, PlusIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button, EmptyState } from '../../widgets/screen/screen.ts'
import { generateBuildNameConvention } from '../plan/build-names.ts'
import { generateChannelAndTrackInfo } from '../plan/channel-plan.ts'
import type { PlannedChannel } from '../plan/channel-plan.ts'
import type { SetupGameFormState, Step } from '../plan/setup-form.ts'
import { Tile, Tiles } from '../platform-tiles.tsx'
import styles from './live-preview.module.css'

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={styles.section}>
    <h3>{title}</h3>
    {children}
  </section>
)

export function LivePreview({ step, state }: { step: Step; state: SetupGameFormState }) {
  const { gameName, platformList, buildNamingConvention } = state
  const platform = platformList[0]?.value ?? ''
  const buildName = generateBuildNameConvention({ buildNameConvention: buildNamingConvention, platform })
  return (
    <>
      <header className={styles.head}>
        <h2>{t('setupGameWizard.channel.settings.gameConfigurationPreview.title')}</h2>
        <p>{t('setupGameWizard.channel.settings.gameConfigurationPreview.description')}</p>
      </header>
      <Section title={t('setupGameWizard.channel.settings.gameConfigurationPreview.gameName')}>
        <p>{gameName || '-'}</p>
      </Section>
      <Section title={t('setupGameWizard.channel.settings.gameConfigurationPreview.targetPlatforms')}>
        {platformList.length === 0 ? (
          <p>-</p>
        ) : (
          <Tiles>
            {platformList.map(({ value, label }) => (
              <Tile key={value} platform={value}>
                {label}
              </Tile>
            ))}
          </Tiles>
        )}
      </Section>
      {step !== 'GAME' && (
        <Section title={t('setupGameWizard.channel.settings.gameConfigurationPreview.buildNamingExample')}>
          <p>{buildNamingConvention.length > 0 ? buildName : '-'}</p>
        </Section>
      )}
      {(step === 'CHANNEL' || step === 'INTEGRATION') && <ChannelsPreview state={state} />}
    </>
  )
}

function ChannelsPreview({ state }: { state: SetupGameFormState }) {
  const { channelAndTrackInfo } = generateChannelAndTrackInfo(state, platformHelper.getPlatformName)
  return (
    <section className={styles.channels}>
      <h3>{t('setupGameWizard.channel.settings.gameConfigurationPreview.channelsPreview')}</h3>
      <p>{t('setupGameWizard.channel.settings.gameConfigurationPreview.channelsPreview.description')}</p>
      <div className={styles.cards}>
        {state.configurationSupport.length === 0 ? (
          <div className={styles.hollow}>
            <EmptyState
              title={t('setupGameWizard.channel.settings.gameConfigurationPreview.channelsPreview.fillAll')}
            />
          </div>
        ) : (
          channelAndTrackInfo.map((channel, at) => (
            <ChannelCard key={channel.channelName} channelNumber={at + 1} channel={channel} />
          ))
        )}
      </div>
    </section>
  )
}

interface ChannelCardProps {
  channelNumber: number
  channel: PlannedChannel
}

function ChannelCard({ channelNumber, channel: { channelName, platform, track } }: ChannelCardProps) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <article className={styles.hollow}>
      <header className={styles.channel}>
        {platform ? <PlatformSymbol platform={platform} size={16} /> : <BuildIcon size={16} />}
        <span>
          <small>Channel #{channelNumber}</small>
          <b>{channelName}</b>
        </span>
        <span>{track.length} tracks</span>
        <Button
          buttonVariant="secondary"
          buttonSize="small"
          title={`Tracks of ${channelName}`}
          isOpen={isOpen}
          icon={isOpen ? <MinimizeIcon size={14} /> : <PlusIcon size={14} />}
          onClick={() => setIsOpen(!isOpen)}
        />
      </header>
      {isOpen && track.length > 0 && (
        <ul className={styles.tracks}>
          {track.map(({ platform: ofTrack, configuration }) => (
            <li key={`${ofTrack} ${configuration}`}>
              {platform ? <BuildIcon size={16} /> : <PlatformSymbol platform={ofTrack} size={16} />}
              {`${ofTrack}-${configuration.toLowerCase()}`}
            </li>
          ))}
        </ul>
      )}
    </article>
  )
}
