import { memo } from 'react'

import { MarkdownContent } from '../answer/answer.tsx'
import { UserMessage } from '../answer/question.tsx'
import { linesOf } from '../conversation/conversation.ts'
import type { Conversation, Said, Vote } from '../conversation/conversation.ts'
import { useFollowedEnd } from '../use-followed-end.ts'
import { AnswerTools } from './answer-tools.tsx'
import styles from './talk.module.css'
import { AIThinking } from './thinking.tsx'
import { ToolQuestionCard } from './tool-question.tsx'
import { AIWelcomeMessage } from './welcome.tsx'

interface TalkProps extends Conversation {
  namespace: string
  onAsk(question: string): void
  onVote(id: string, vote: Vote): void
}

export function Talk({ said, answer, namespace, onAsk, onVote }: TalkProps) {
  const question = answer?.question
  const { scroller, content } = useFollowedEnd<HTMLDivElement>({
    anew: question?.id ?? (said.at(-1)?.role === 'user' && said.length),
    // The answer to a command, such as "/help", arrives all at once. A model's answer grows word by word.
    isAwaited: answer?.text === '' && said.at(-1)?.content.trimStart().startsWith('/'),
  })
  const lines = linesOf({ said, answer })
  return (
    <div ref={scroller} role="log" aria-busy={answer !== null} tabIndex={-1} className={styles.scroller}>
      <div ref={content} className={styles.talk}>
        {lines.length === 0 && <AIWelcomeMessage onAsk={onAsk} />}
        {lines.map((line, at) => (
          <Line
            // Lines never change their order.
            // oxlint-disable-next-line react/no-array-index-key
            key={at}
            {...line}
            namespace={namespace}
            isGrowing={at === said.length}
            onVote={onVote}
          />
        ))}
        {question && <ToolQuestionCard key={question.id} {...question} />}
        {!question &&
          answer?.tools.map(({ id, name }) => <AIThinking key={id} text={name.replaceAll('_', ' ')} />)}
        {answer?.text === '' && answer.tools.length === 0 && <AIThinking />}
      </div>
    </div>
  )
}

interface LineProps extends Said {
  namespace: string
  isGrowing: boolean
  onVote(id: string, vote: Vote): void
}

const Line = memo(function Line({ role, content, id, vote, namespace, isGrowing, onVote }: LineProps) {
  if (role === 'user') return <UserMessage text={content} />
  if (content.trim() === '') return null
  return (
    <div className={styles.answer}>
      <MarkdownContent text={content} isGrowing={isGrowing} />
      {id && (
        <AnswerTools id={id} content={content} vote={vote || null} namespace={namespace} onVote={onVote} />
      )}
    </div>
  )
})
