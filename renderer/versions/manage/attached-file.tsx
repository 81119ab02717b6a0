import { useRef } from 'react'

import { buildAttachmentProxy } from '../../foundation/proxies/proxies.ts'
import { useBuildAttachment, useBuildUploadFile } from '../../page-shell/data/build-attachment.ts'
import {
  Button,
  FileInput,
  InfoTooltipIcon,
  Property,
  ThreeDotsLoading,
  TooltipPosition,
} from '../../widgets/screen/screen.ts'
import styles from './manage.module.css'

type BuildOfVersion = Parameters<typeof useBuildUploadFile>[0]

/** A build has at most one attached file. A new one replaces it. */
export function AttachedFile({ build }: { build: BuildOfVersion }) {
  const { attachment, isFetching } = useBuildAttachment(build)
  const { uploading, upload, cancelUpload } = useBuildUploadFile(build)
  const input = useRef<HTMLInputElement>(null)
  return (
    <Property name={uploading ? 'Uploading file...' : 'Attached file'}>
      {attachment && !uploading && (
        <Button
          buttonVariant="link"
          className={styles.link}
          onClick={() => void buildAttachmentProxy.download(attachment)}
        >
          {attachment.filename}
        </Button>
      )}
      <FileInput ref={input} onChoose={(file) => void upload(file)} />
      <span className={styles.atEnd}>
        {isFetching && !attachment ? (
          <ThreeDotsLoading loadingSize="sm" />
        ) : (
          <Button
            buttonVariant="link"
            className={styles.link}
            onClick={() => (uploading ? cancelUpload() : input.current?.click())}
          >
            {uploading ? 'Cancel upload' : 'Upload'}
          </Button>
        )}
        <InfoTooltipIcon
          tooltipId="attached-file"
          size={14}
          color="text-muted"
          place={TooltipPosition.top}
          content={'Click "Upload" link to attach a file into build. Max size 20 MB.'}
        />
      </span>
    </Property>
  )
}
