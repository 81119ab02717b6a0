import { useRef, useState } from 'react'

import { cutLongText } from '../../../foundation/helpers/helpers.ts'
import { t } from '../../../texts/texts.ts'
import { Button, useIsCut } from '../../../widgets/screen/screen.ts'
import { WholeTextDialog } from '../whole-text-dialog.tsx'
import styles from './callstack.module.css'

/** Shows two lines of the crash's message. The rest opens in a dialog. */
export function CrashMessage({ children }: { children: string }) {
  const text = useRef<HTMLParagraphElement>(null)
  const isCut = useIsCut(text)
  const [isOpen, setIsOpen] = useState(false)
  return (
    <div className={styles.message}>
      <p ref={text}>{cutLongText(children)}</p>
      {isCut && (
        <Button buttonVariant="link" onClick={() => setIsOpen(true)}>
          {t('callstack.message.showMore')}
        </Button>
      )}
      {isOpen && (
        <WholeTextDialog title={t('callstack.message.title')} onClose={() => setIsOpen(false)}>
          {children}
        </WholeTextDialog>
      )}
    </div>
  )
}
