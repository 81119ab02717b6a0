import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'
import { DislikeIcon, LikeIcon } from '../../icons/core/core-icons.ts'
import { useVoteAIMessage } from '../../page-shell/data/assistant.ts'
import { t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import type { Vote } from '../conversation/conversation.ts'
import { CopyTextButton } from '../answer/copy-text-button.tsx'
import styles from './talk.module.css'

interface AnswerToolsProps {
  namespace: string
  id: string
  content: string
  vote: Vote
  onVote(id: string, vote: Vote): void
}

/** The buttons below an answer: copy it, or vote on it. */
export function AnswerTools({ namespace, id, content, vote, onVote }: AnswerToolsProps) {
  const notify = useNotify()
  const { mutate, isLoading } = useVoteAIMessage()

  function press(pressed: 1 | -1): void {
    const next = vote === pressed ? null : pressed
    onVote(id, next)
    void mutate(
      { namespace, body: { message_id: id, value: next ?? 0 } },
      {
        onError(error) {
          onVote(id, vote)
          notify.failure(error, TOAST_MS)
        },
      },
    )
  }
  const voteButton = (value: 1 | -1, title: string, Icon: typeof LikeIcon) =>
    vote !== -value && (
      <Button
        buttonVariant="text"
        buttonSize="small"
        title={title}
        icon={<Icon size={14} />}
        isPressed={vote === value}
        className={vote === value ? styles.cast : undefined}
        // While a vote is sent, clicks are ignored. A disabled button would not show the member's choice.
        onClick={() => !isLoading && press(value)}
      />
    )
  return (
    <div className={styles.answerTools}>
      <CopyTextButton text={content} />
      {voteButton(1, t('aiMessage.vote.good'), LikeIcon)}
      {voteButton(-1, t('aiMessage.vote.bad'), DislikeIcon)}
    </div>
  )
}
