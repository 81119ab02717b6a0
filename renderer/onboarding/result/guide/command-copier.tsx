import { Fragment } from 'react'

import { CopyIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { Button, useCopy } from '../../../widgets/screen/screen.ts'
import { textOfCommand } from './commands.ts'
import type { Word } from './commands.ts'
import styles from './guide.module.css'

export const COPIED_MS = 5000

interface CommandCopierProps {
  label: string
  line: readonly Word[]
}

/** A command for the terminal, which is copied exactly as shown. */
export function CommandCopier({ label, line }: CommandCopierProps) {
  const { isCopied, copy } = useCopy(textOfCommand(line), { toldForMs: COPIED_MS })
  return (
    <div className={styles.command}>
      <h4>{label}</h4>
      <div className={styles.block}>
        <pre className={styles.line}>
          {line.map(({ text, is }, at) => (
            // oxlint-disable-next-line react/no-array-index-key
            <Fragment key={at}>
              {at > 0 && ' '}
              {text && <span className={is === 'option' ? undefined : styles[is]}>{text}</span>}
            </Fragment>
          ))}
        </pre>
        <Button
          buttonVariant="text"
          buttonSize="small"
          icon={<CopyIcon size={14} isUseDefaultColor={false} />}
          onClick={copy}
        >
          {isCopied ? t('common.copied') : t('common.copy')}
        </Button>
      </div>
    </div>
  )
}
