import { useState } from 'react'

import { CloseIcon } from '../../icons/app/app-icons.ts'
import { CodeIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import { CodeText } from '../answer/code-text.tsx'
import { CopyTextButton } from '../answer/copy-text-button.tsx'
import { useFollowedEnd } from '../use-followed-end.ts'
import { HtmlFrame } from './html-frame.tsx'
import styles from './preview.module.css'

interface ArtifactPreviewProps {
  title: string
  code: string
  /** The page is still being written, so only its code can be shown. */
  isStreaming: boolean
  onClose(): void
}

export function ArtifactPreview({ title, code, isStreaming, onClose }: ArtifactPreviewProps) {
  const [view, setView] = useState<'preview' | 'code'>('preview')
  if (isStreaming && view === 'preview') setView('code')
  const viewButton = (name: typeof view, label: string) => (
    <Button
      buttonSize="small"
      buttonVariant={view === name ? 'secondary' : 'text'}
      isPressed={view === name}
      disabled={isStreaming && name === 'preview'}
      onClick={() => setView(name)}
    >
      {label}
    </Button>
  )
  return (
    <section aria-label={title} className={styles.preview}>
      <header className={styles.head}>
        <CodeIcon size={16} />
        <h2>{title}</h2>
        <div className={styles.views}>
          {viewButton('code', t('aiArtifactPreview.button.code', { defaultValue: 'Code' }))}
          {viewButton('preview', t('aiArtifactPreview.button.preview', { defaultValue: 'Preview' }))}
        </div>
        <Button
          buttonVariant="text"
          buttonSize="small"
          title={t('aiArtifactPreview.close.tooltip', { defaultValue: 'Close' })}
          icon={<CloseIcon size={16} />}
          onClick={onClose}
        />
      </header>
      {view === 'preview' ? (
        // The key reloads the frame for each page.
        <HtmlFrame key={code} html={code} />
      ) : (
        <Source code={code} isGrowing={isStreaming} />
      )}
    </section>
  )
}

function Source({ code, isGrowing }: { code: string; isGrowing: boolean }) {
  const { scroller, content } = useFollowedEnd<HTMLDivElement>({ isStill: !isGrowing })
  return (
    <div className={styles.source}>
      <CopyTextButton
        text={code}
        title={t('aiArtifactPreview.copy.tooltip', { defaultValue: 'Copy' })}
        copiedTitle={t('aiArtifactPreview.copied.tooltip', { defaultValue: 'Copied!' })}
        className={styles.copy}
      />
      <div ref={scroller} className={styles.scroller}>
        <div ref={content}>
          <CodeText code={code} language="html" isGrowing={isGrowing} />
        </div>
      </div>
    </div>
  )
}
