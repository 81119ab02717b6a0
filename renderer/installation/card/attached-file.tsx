import { useId, useRef } from 'react'
import type { Ref } from 'react'

import { CLICK_DATA_ATTRIBUTE, CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { FileInput, InfoTooltipIcon, Text, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import styles from './card.module.css'

interface AttachedFileProps {
  /** Null if no file is attached. */
  filename: string | null
  isUploading: boolean
  /** It is not known yet whether a file is attached. */
  isFetchingMetadata: boolean
  onSelectFile(file: File): void
  onCancel(): void
  onSave(): void
  ref?: Ref<HTMLDivElement>
}

/** The second line of a single build: its attached file, and a button to upload one. */
export function GameInstallationBuildDetailUploadFile(props: AttachedFileProps) {
  const { filename, isUploading, isFetchingMetadata, onSelectFile, onCancel, onSave } = props
  const input = useRef<HTMLInputElement>(null)
  return (
    <div ref={props.ref} className={styles.attachedFile}>
      {filename && !isUploading ? (
        <button type="button" className={styles.attachedName} onClick={onSave}>
          <Text>{filename}</Text>
        </button>
      ) : (
        <span>{isUploading ? 'Uploading file' : 'Attached file:'}</span>
      )}
      <FileInput ref={input} onChoose={onSelectFile} />
      {isFetchingMetadata ? (
        <ThreeDotsLoading loadingSize="sm" />
      ) : (
        <button
          type="button"
          className={styles.attachedAction}
          {...(!isUploading && {
            [CLICK_DATA_ATTRIBUTE]: CLICK_DATA_EVENTS.VERSIONS_VERSION_DETAIL_CLICK_FILE_UPLOAD,
          })}
          onClick={() => (isUploading ? onCancel() : input.current?.click())}
        >
          {isUploading ? 'Cancel upload' : 'Upload'}
        </button>
      )}
      <InfoTooltipIcon
        tooltipId={useId()}
        content='Click "Upload" link to attach a file into build. Max size 20 MB.'
        size={14}
      />
    </div>
  )
}
