import type { ReactNode } from 'react'

import { transformPlatformName } from '../../foundation/vocabulary/constants.ts'
import { EyeIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import { BuildVersionType } from '../plan/build-names.ts'
import type { SetupGameFormState } from '../plan/setup-form.ts'
import { Tile, Tiles } from '../platform-tiles.tsx'
import { SetupBar } from '../setup-columns.tsx'
import styles from './game-configuration-summary.module.css'

const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={styles.group}>
    <h2>{title}</h2>
    <dl>{children}</dl>
  </section>
)

const Row = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className={styles.row}>
    <dt>{title}</dt>
    <dd>{children}</dd>
  </div>
)

const describeOrder = (by: string): string =>
  by === 'BY_CONFIGURATION'
    ? t('onboarding.setupGameWizard.gameConfigurationSummary.byConfiguration')
    : t('onboarding.setupGameWizard.gameConfigurationSummary.byPlatform')

const capitalize = (word: string): string => word.charAt(0) + word.slice(1).toLowerCase()

interface GameConfigurationSummaryProps {
  state: SetupGameFormState
  onClickBack(): void
  onClickFinish(): void
  onClickConfigPreview(): void
}

/** Shows all answers before the game is made. */
export function GameConfigurationSummary(props: GameConfigurationSummaryProps) {
  const { state } = props
  return (
    <main className={styles.summary}>
      <div className={styles.body}>
        <header>
          <h1>{t('onboarding.setupGameWizard.gameConfigurationSummary.title')}</h1>
          <p>{t('onboarding.setupGameWizard.gameConfigurationSummary.description')}</p>
        </header>
        <Group title={t('onboarding.setupGameWizard.gameConfigurationSummary.game')}>
          <Row title={t('onboarding.setupGameWizard.gameConfigurationSummary.gameName')}>
            {state.gameName}
          </Row>
          <Row title={t('onboarding.setupGameWizard.gameConfigurationSummary.supportedPlatform')}>
            <Tiles>
              {state.platformList.map(({ value }) => (
                <Tile key={value} platform={value}>
                  {transformPlatformName(value)}
                </Tile>
              ))}
            </Tiles>
          </Row>
        </Group>
        <Group title={t('onboarding.setupGameWizard.gameConfigurationSummary.builds')}>
          <Row title={t('onboarding.setupGameWizard.gameConfigurationSummary.version')}>
            {state.scms && BuildVersionType[state.scms]}
          </Row>
          <Row title={t('onboarding.setupGameWizard.gameConfigurationSummary.buildNameFormat')}>
            {state.buildNamingConvention.map(capitalize).join('-')}
          </Row>
        </Group>
        <Group title={t('onboarding.setupGameWizard.gameConfigurationSummary.channelAndTracks')}>
          <Row title={t('onboarding.setupGameWizard.gameConfigurationSummary.supportedConfiguration')}>
            <Tiles>
              {state.configurationSupport.map(({ value }) => (
                <Tile key={value}>{value}</Tile>
              ))}
            </Tiles>
          </Row>
          <Row title={t('onboarding.setupGameWizard.gameConfigurationSummary.channelsOrganization')}>
            {describeOrder(state.organiseChannelBy)}
          </Row>
          <Row title={t('onboarding.setupGameWizard.gameConfigurationSummary.trackOrganization')}>
            {describeOrder(state.organizeTrackBy)}
          </Row>
        </Group>
        <Group title={t('onboarding.setupGameWizard.gameConfigurationSummary.integration')}>
          <Row title={t('onboarding.setupGameWizard.gameConfigurationSummary.scms')}>{state.scms}</Row>
        </Group>
      </div>
      <SetupBar className={styles.bar}>
        <Button fixed buttonVariant="secondary" className={styles.back} onClick={props.onClickBack}>
          {t('common.back')}
        </Button>
        <Button buttonVariant="secondary" icon={<EyeIcon size={16} />} onClick={props.onClickConfigPreview}>
          {t('setupGameWizard.channel.settings.configurationPreview.title')}
        </Button>
        <Button fixed onClick={props.onClickFinish}>
          {t('onboarding.setupGameWizard.gameConfigurationSummary.finishSetup')}
        </Button>
      </SetupBar>
    </main>
  )
}
