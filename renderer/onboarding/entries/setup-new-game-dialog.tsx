import { ArrowRightIcon } from '../../icons/core/core-icons.ts'
import { useOpenWebConsole } from '../../navigation/navigation.ts'
import { t } from '../../texts/texts.ts'
import { Button, Dialog, DialogBody, DialogHeader, ItemList, ListItem } from '../../widgets/screen/screen.ts'
import styles from './setup-new-game-dialog.module.css'
import { useUnfinishedSetupGame } from './use-unfinished-setup-game.ts'

/** Wraps instead of being cut off, since members need all of it to choose. */
const Description = ({ children }: { children: string }) => (
  <span className={styles.description}>{children}</span>
)

interface SetupNewGameDialogProps {
  namespace: string
  onClose(): void
}

/** Two ways to a new game: with the wizard, or by hand in the web console. */
export function SetupNewGame({ namespace, onClose }: SetupNewGameDialogProps) {
  const { onClickSetup, isLoading } = useUnfinishedSetupGame({ namespace })
  const openWebConsole = useOpenWebConsole()
  const wizard = t('setupNewGameDialog.body.list1.title')
  const byHand = t('setupNewGameDialog.body.list2.title')
  return (
    <Dialog
      dialogHeader={
        <DialogHeader title={t('setupNewGameDialog.title')} withLineSeparator={false} onClose={onClose} />
      }
      dialogBody={
        <DialogBody>
          <p>{t('setupNewGameDialog.body.description')}</p>
          <ItemList isRuled>
            <ListItem
              title={wizard}
              subtitle={<Description>{t('setupNewGameDialog.body.list1.description')}</Description>}
              rightComponent={
                <Button buttonVariant="icon" title={wizard} isLoading={isLoading} onClick={onClickSetup}>
                  <ArrowRightIcon size={16} />
                </Button>
              }
            />
            <ListItem
              title={byHand}
              subtitle={<Description>{t('setupNewGameDialog.body.list2.description')}</Description>}
              rightComponent={
                <Button buttonVariant="icon" title={byHand} onClick={() => openWebConsole('namespace/games')}>
                  <ArrowRightIcon size={16} />
                </Button>
              }
            />
          </ItemList>
        </DialogBody>
      }
    />
  )
}
