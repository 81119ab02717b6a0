/*
 * Frames one block of the settings, with an optional heading above its content.
 */
import type { ReactNode } from 'react'

import { t } from '../../texts/texts.ts'
import { Button, ButtonVariant } from '../../widgets/screen/screen.ts'
import styles from './settings.module.css'

interface SectionProps {
  /**
   * The edit button is part of the heading, so onEdit has no effect when the title is missing or
   * empty. The button's spoken name includes the title.
   */
  title?: string
  /** Without it there is no "Edit" button. */
  onEdit?: (() => void) | undefined
  children: ReactNode
}

export const Section = ({ title, onEdit, children }: SectionProps) => (
  <section className={styles.section}>
    {title && (
      <header className={styles.head}>
        {title}
        {onEdit && (
          <Button
            buttonVariant={ButtonVariant.link}
            spokenName={`${t('common.edit')} ${title}`}
            onClick={onEdit}
          >
            {t('common.edit')}
          </Button>
        )}
      </header>
    )}
    {children}
  </section>
)
