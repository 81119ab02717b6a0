import { useState } from 'react'
import { Navigate, useNavigate } from 'react-router'

import { useNotify } from '../../foundation/overlay/overlay.ts'
import { isPowerUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { DirectionNextIcon, GameIcon, PlusIcon } from '../../icons/core/core-icons.ts'
import { useGamesMeanwhile } from '../../page-shell/data/games.ts'
import { GameListContentNoGame } from '../../page-shell/game-choice/game-list.tsx'
import { GamesLayout } from '../../page-shell/game-choice/games-layout.tsx'
import { t } from '../../texts/texts.ts'
import {
  Button,
  CorelibTooltip,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  FormDialog,
  InitialAvatar,
  NameInput,
  Property,
  PropertyList,
  TooltipPosition,
  WaitingDialog,
} from '../../widgets/screen/screen.ts'
import { GameApiKeyBox } from '../result/game-api-key-box.tsx'
import styles from './first-game-page.module.css'
import { useCreateGame } from './use-create-game.ts'

const MAX_LENGTH = 50
const COPIED_MS = 3000
const LOOK_MS = 60_000

/** Shown in place of the list of games while the studio has no game. */
export function FirstGamePage() {
  const { user, namespace } = useMember()
  const [isAdding, setIsAdding] = useState(false)
  // Polls, since a colleague may create the first game. Not while the member is creating one here: they must stay on
  // this page, because its key is shown only once.
  const games = useGamesMeanwhile({ namespace, offset: 0, limit: 1, everyMs: LOOK_MS, enabled: !isAdding })
  // Don't trust a cached list. If its games were deleted since, the list of games would redirect back here.
  const hasGame = games.isFetchedAfterMount && games.isSuccess && games.data.data.length > 0
  if (!isAdding && hasGame) return <Navigate to={menus.games} replace />
  return isPowerUser(user.roles) ? (
    <CreateFirstGame isAdding={isAdding} setIsAdding={setIsAdding} />
  ) : (
    <GameListContentNoGame />
  )
}

interface CreateFirstGameProps {
  isAdding: boolean
  setIsAdding(isAdding: boolean): void
}

function CreateFirstGame({ isAdding, setIsAdding }: CreateFirstGameProps) {
  const { user, namespace } = useMember()
  const [name, setName] = useState('')
  const creation = useCreateGame(namespace)
  const { data: game, apiKey } = creation
  return (
    <GamesLayout title={`${t('Onboarding.createGame.Welcome')} ${user.displayName},`}>
      <div className={styles.column}>
        <h2>{t('Onboarding.createGame.namespace')}</h2>
        <Namespace namespace={namespace} />
        <h2>{t('Onboarding.createGame.games')}</h2>
        <Button
          buttonSize="extraLarge"
          icon={<PlusIcon size={16} isUseDefaultColor={false} />}
          tooltip={<AddTooltip />}
          tooltipPosition={TooltipPosition.bottom}
          onClick={() => setIsAdding(true)}
        >
          {t('chooseGamePage.games.addFirstGame')}
        </Button>
      </div>
      {isAdding && !apiKey && (
        <AddGameDialog name={name} onName={setName} creation={creation} onClose={() => setIsAdding(false)} />
      )}
      {game && apiKey && <GameAddedDialog gameName={game.name} keyName={apiKey.name} apiKey={apiKey.key} />}
    </GamesLayout>
  )
}

/** Only shows the namespace, since there is no game to open yet. */
const Namespace = ({ namespace }: { namespace: string }) => (
  <CorelibTooltip
    id="namespace-without-game"
    place={TooltipPosition.bottom}
    content={t('chooseGamePage.games.createYourFirstGame.namespace.tooltip.description')}
  >
    <div className={styles.namespace}>
      <InitialAvatar name={namespace.slice(0, 2)} concatName={false} isCircle={false} />
      <b>{namespace}</b>
      <DirectionNextIcon size={16} />
    </div>
  </CorelibTooltip>
)

const AddTooltip = () => (
  <>
    <b>{t('chooseGamePage.games.createYourFirstGame.tooltip')}</b>
    <br />
    {t('chooseGamePage.games.createYourFirstGame.tooltip.description')}
  </>
)

interface AddGameDialogProps {
  name: string
  onName(name: string): void
  creation: ReturnType<typeof useCreateGame>
  onClose(): void
}

function AddGameDialog({ name, onName, creation, onClose }: AddGameDialogProps) {
  const { isLoading, errorMessage, createNewGame } = creation
  const wanted = name.trim()
  if (isLoading) return <WaitingDialog title="Adding your game" />
  return (
    <FormDialog
      title={t('Onboarding.createGame.addGame')}
      action={t('Onboarding.createGame.add')}
      onAction={wanted === '' ? undefined : () => createNewGame(wanted)}
      onClose={onClose}
    >
      <NameInput
        label={t('Onboarding.createGame.gameName')}
        required
        autoFocus
        placeholder="E.g. My Game"
        maxLength={MAX_LENGTH}
        value={name}
        onChange={onName}
        error={errorMessage}
      />
    </FormDialog>
  )
}

interface GameAddedDialogProps {
  gameName: string
  keyName: string
  apiKey: string
}

function GameAddedDialog({ gameName, keyName, apiKey }: GameAddedDialogProps) {
  const navigate = useNavigate()
  const notify = useNotify()
  return (
    <Dialog
      dialogHeader={
        <DialogHeader
          title={
            <span className={styles.added}>
              <GameIcon size={20} />
              {t('apiKeySuccessfulModal.title')}
            </span>
          }
        />
      }
      dialogBody={
        <DialogBody className={styles.result}>
          <PropertyList>
            <Property name={t('Onboarding.createGame.gameName')}>{gameName}</Property>
            <Property name={t('Onboarding.createGame.apiKeyName')}>{keyName}</Property>
          </PropertyList>
          <GameApiKeyBox
            apiKey={apiKey}
            label={t('Onboarding.createGame.copyApiKeyInfo')}
            warning={t('Onboarding.createGame.warningApiKey')}
            onCopied={() => notify.success(t('Onboarding.createGame.copied'), COPIED_MS)}
          />
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          <Button fixed onClick={() => void navigate(menus.games)}>
            {t('common.close')}
          </Button>
        </DialogFooter>
      }
    />
  )
}
