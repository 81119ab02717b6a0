import type { ReactNode } from 'react'

import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'

interface YesOrNoProps {
  title: string
  children: ReactNode
  onYes(): void
  onNo(): void
}

export const YesOrNo = ({ title, children, onYes, onNo }: YesOrNoProps) => (
  <FormDialog
    isQuestion
    title={title}
    action={t('common.yes')}
    onAction={onYes}
    dismissal={t('common.no')}
    onClose={onNo}
  >
    {children}
  </FormDialog>
)
