import type { ReactNode } from 'react'

import { t } from '../../../texts/texts.ts'
import { Button, ButtonSize, ButtonVariant } from '../../corelib/button.tsx'
import { Dialog, DialogBody, DialogFooter, DialogHeader } from './dialog.tsx'

interface InformationDialogProps {
  className?: string
  titleDialog: ReactNode
  bodyDialog: ReactNode
  onClose(): void
  isShowCloseButton?: boolean
}

export function InformationDialog(props: InformationDialogProps) {
  const { className, titleDialog, bodyDialog, onClose, isShowCloseButton = true } = props
  return (
    <Dialog
      className={className}
      dialogHeader={<DialogHeader title={titleDialog} onClose={onClose} />}
      dialogBody={<DialogBody>{bodyDialog}</DialogBody>}
      dialogFooter={
        isShowCloseButton && (
          <DialogFooter>
            <Button
              buttonVariant={ButtonVariant.secondary}
              buttonSize={ButtonSize.regular}
              fixed
              onClick={() => onClose()}
            >
              {t('AppComponent.common.close')}
            </Button>
          </DialogFooter>
        )
      }
    />
  )
}
