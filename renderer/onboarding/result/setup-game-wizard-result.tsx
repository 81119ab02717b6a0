import type { ReactNode } from 'react'
import { generatePath } from 'react-router'

import type { Platform } from '../../../shared/api/builds/records.ts'
import type { NewGame } from '../../../shared/api/games/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { gamePath, linkToChannel } from '../../foundation/vocabulary/hub-routes.ts'
import { GameIcon, LockAccessIcon, UploadIcon } from '../../icons/core/core-icons.ts'
import { fetchGameByIdWithRetry } from '../../page-shell/data/calls/games.ts'
import { useKeepGame } from '../../page-shell/game-choice/game-choice.ts'
import { useArrival } from '../../page-shell/hooks/use-arrival.ts'
import { t } from '../../texts/texts.ts'
import { AlertV2, Button } from '../../widgets/screen/screen.ts'
import type { CreatedChannel } from '../creation/make-game.ts'
import type { CreatedApiKey } from '../creation/use-create-game-configuration.ts'
import type { SetupGameFormState } from '../plan/setup-form.ts'
import { SetupBar, SetupColumns } from '../setup-columns.tsx'
import { CreatedChannelCard } from './created-channel-card.tsx'
import { GameApiKeyBox } from './game-api-key-box.tsx'
import { UsingKelvoCLI } from './guide/using-kelvo-cli.tsx'
import styles from './setup-game-wizard-result.module.css'

interface SetupGameWizardResultProps {
  namespace: string
  state: SetupGameFormState
  newGame: NewGame
  createdApiKey: CreatedApiKey | null
  channelTrackList: readonly CreatedChannel[]
  platformList: readonly Platform[]
  onRegenerateApiKey(gameId: string, name: string): void
  onLeave(): void
}

/** Closes the wizard and opens the first channel of the new game. */
function useFinish({ namespace, newGame, channelTrackList, onLeave }: SetupGameWizardResultProps) {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const keepGame = useKeepGame()
  const arriveAt = useArrival()
  const { isBusy, run } = useTask()

  async function finish(): Promise<void> {
    const gameId = newGame.id
    const found = await fetchGameByIdWithRetry({ apiAsyncParam, namespace, gameId })
    if (!isLeft(found)) {
      const [first] = channelTrackList
      await keepGame(found.right)
      // When the wizard closes, the hub's pages reopen at their last address, which may belong to another game.
      const { to, state } = first
        ? linkToChannel(first.channel)
        : { to: generatePath(gamePath.channels, { gameId }), state: null }
      await arriveAt(to, { state })
    }
    onLeave()
  }
  return { isFinishing: isBusy, finish: () => run(finish) }
}

/** Shows the new game with its key, and how to upload builds. */
export function SetupGameWizardResult(props: SetupGameWizardResultProps) {
  const { isFinishing, finish } = useFinish(props)
  return (
    <>
      <SetupColumns isOutcomeFirst outcome={<WhatWasMade {...props} />} actions={<WhatIsNext {...props} />} />
      <SetupBar className={styles.bar}>
        <Button buttonSize="large" isLoading={isFinishing} onClick={finish}>
          {t('onboarding.setupGameWizard.creatingGameConfiguration.finishSetup')}
        </Button>
      </SetupBar>
    </>
  )
}

interface TitleProps {
  icon: ReactNode
  /** Renders an `h2` that looks like the `h1`. */
  isSecond?: boolean
  children: ReactNode
}

function Title({ icon, isSecond = false, children }: TitleProps) {
  const Heading = isSecond ? 'h2' : 'h1'
  return (
    <Heading className={styles.title}>
      {icon}
      {children}
    </Heading>
  )
}

function WhatWasMade(props: SetupGameWizardResultProps) {
  const { state, newGame, createdApiKey, channelTrackList, platformList, onRegenerateApiKey } = props
  return (
    <div className={styles.column}>
      {createdApiKey?.data && (
        <div className={styles.made}>
          <div>
            <Title icon={<GameIcon size={24} />}>
              {t('onboarding.setupGameWizard.creatingGameConfiguration.title')}
            </Title>
            <p>{t('onboarding.setupGameWizard.creatingGameConfiguration.gameAdded')}</p>
          </div>
          <div>
            <p className={styles.label}>
              {t('onboarding.setupGameWizard.creatingGameConfiguration.gameName')}
            </p>
            <p className={styles.gameName}>{state.gameName}</p>
          </div>
          <GameApiKeyBox apiKey={createdApiKey.data.key} />
        </div>
      )}
      {createdApiKey?.error && (
        <KeyFailed onRegenerate={() => onRegenerateApiKey(newGame.id, newGame.name)} />
      )}
      <hr className={styles.rule} />
      <h2 className={styles.section}>
        {t('onboarding.setupGameWizard.creatingGameConfiguration.channelTrackTitle')}
      </h2>
      <p className={styles.muted}>
        {t('onboarding.setupGameWizard.creatingGameConfiguration.channelTrackDescription')}
      </p>
      <div className={styles.channels}>
        {channelTrackList.map((created) => (
          <CreatedChannelCard key={created.channel.id} {...created} platformList={platformList} />
        ))}
      </div>
    </div>
  )
}

const KeyFailed = ({ onRegenerate }: { onRegenerate(): void }) => (
  <div className={styles.keyFailed}>
    <LockAccessIcon size={48} />
    <h1>{t('onboarding.setupGameWizard.creatingGameConfiguration.createApiKey.error.title')}</h1>
    <p>{t('onboarding.setupGameWizard.creatingGameConfiguration.createApiKey.error.desc')}</p>
    <Button onClick={onRegenerate}>
      {t('onboarding.setupGameWizard.creatingGameConfiguration.createApiKey.error.regenerate')}
    </Button>
  </div>
)

function WhatIsNext({ namespace, state, createdApiKey, channelTrackList }: SetupGameWizardResultProps) {
  const isConfigurationNamed = state.buildNameFormat.some(({ value }) => value === 'CONFIGURATION')
  return (
    <div className={styles.column}>
      <p className={styles.whatsNext}>
        {t('onboarding.setupGameWizard.creatingGameConfiguration.whatsNext')}
      </p>
      <Title isSecond icon={<UploadIcon size={24} />}>
        {t('onboarding.setupGameWizard.creatingGameConfiguration.uploadBuild')}
      </Title>
      <p>{t('onboarding.setupGameWizard.creatingGameConfiguration.nowThatTheGameSetup')}</p>
      <AlertV2
        className={styles.note}
        message={t('onboarding.setupGameWizard.creatingGameConfiguration.alert.info')}
      />
      <UsingKelvoCLI
        guided={{
          namespace,
          apiKey: createdApiKey?.data?.key ?? '',
          scms: state.scms,
          buildNameConvention: state.buildNamingConvention,
          channelTracklist: channelTrackList,
          isChannelGroupByPlatform: state.organiseChannelBy === 'BY_PLATFORM',
        }}
        platformList={state.platformList.map(({ value }) => value)}
        configurations={isConfigurationNamed ? state.configurationSupport.map(({ value }) => value) : []}
      />
    </div>
  )
}
