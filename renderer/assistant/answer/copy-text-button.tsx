import { CheckIcon } from '../../icons/app/app-icons.ts'
import { CopyIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button, useCopy } from '../../widgets/screen/screen.ts'

const TOLD_FOR_MS = 2000

interface CopyTextButtonProps {
  text: string
  title?: string
  copiedTitle?: string
  className?: string | undefined
}

/** Copies a text. The button has only an icon, and its tooltip tells when the text is copied. */
export function CopyTextButton({
  text,
  title = t('common.copy'),
  copiedTitle = t('common.copied'),
  className,
}: CopyTextButtonProps) {
  const { isCopied, copy } = useCopy(text, { toldForMs: TOLD_FOR_MS })
  return (
    <Button
      buttonVariant="text"
      buttonSize="small"
      title={isCopied ? copiedTitle : title}
      icon={isCopied ? <CheckIcon size={14} /> : <CopyIcon size={14} isUseDefaultColor={false} />}
      className={className}
      onClick={copy}
    />
  )
}
