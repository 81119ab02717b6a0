import clsx from 'clsx'
import { useEffect, useId, useRef, useState } from 'react'
import type { KeyboardEvent } from 'react'

import type { Mention } from '../../../shared/text/mentions.ts'
import { SendIcon } from '../../icons/core/core-icons.ts'
import type { OpenGame } from '../../page-shell/frame/places.ts'
import { t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import styles from './composer.module.css'
import { findTypedMention, placeMention, readText } from './editor-text.ts'
import { MentionList, optionId } from './mention-list.tsx'
import { useSuggestions } from './use-suggestions.ts'

interface ComposerProps {
  game: OpenGame
  /** Nothing can be asked while an answer is under way. */
  isBusy: boolean
  onSend(message: string): void
}

/**
 * The text lives in the editor itself, which the browser knows how to edit: chips are deleted as a whole, undo brings
 * them back, and whatever is pasted becomes plain text.
 */
export function Composer({ game, isBusy, onSend }: ComposerProps) {
  const editor = useRef<HTMLDivElement>(null)
  const listId = useId()
  const [text, setText] = useState('')
  const { typed, setTyped, found, isLoading } = useSuggestions(game)
  const isMentioning = typed !== null && !isBusy
  const [marked, setMarked] = useMarked(found)
  const invitation = t('aiPopup.composer.placeholder')
  const canSend = !isBusy && text.trim() !== ''

  useEffect(() => putCaretAtEnd(editor.current!), [])
  useEffect(() => {
    // Whoever has gone on to something else meanwhile stays there.
    const hasLeft = ![document.body, editor.current].includes(document.activeElement as HTMLDivElement)
    if (!isBusy && !hasLeft) putCaretAtEnd(editor.current!)
  }, [isBusy])

  function follow(place: HTMLElement): void {
    setText(readText(place))
    setTyped(findTypedMention(place))
  }
  function choose(mention: Mention): void {
    placeMention(editor.current!, mention)
    setText(readText(editor.current!))
    setTyped(null)
  }
  function send(): void {
    if (!canSend) return
    onSend(text)
    editor.current!.replaceChildren()
    follow(editor.current!)
  }

  const keys: Record<string, () => void> = isMentioning
    ? {
        Escape: () => setTyped(null),
        ...(found.length > 0 && {
          ArrowDown: () => setMarked((marked + 1) % found.length),
          ArrowUp: () => setMarked((marked - 1 + found.length) % found.length),
          Enter: () => choose(found[marked]!),
        }),
      }
    : { Enter: send }
  function handleKey(event: KeyboardEvent): void {
    const act = keys[event.key]
    // With Shift it breaks the line, and while a word is being composed it ends that word.
    if (!act || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    act()
  }

  return (
    <div className={styles.composer}>
      {isMentioning && (
        <MentionList id={listId} mentions={found} marked={marked} isLoading={isLoading} onChoose={choose} />
      )}
      <div
        ref={editor}
        role="textbox"
        tabIndex={0}
        aria-multiline
        aria-label={invitation}
        aria-disabled={isBusy}
        aria-activedescendant={isMentioning && found.length > 0 ? optionId(listId, marked) : undefined}
        data-placeholder={invitation}
        contentEditable={isBusy ? false : 'plaintext-only'}
        className={clsx(styles.editor, text === '' && styles.isEmpty)}
        // Whoever undoes their steps with a closed panel gets here, too, and then there is no ref.
        onInput={({ currentTarget }) => follow(currentTarget)}
        onKeyDown={handleKey}
      />
      <Button
        title="Send"
        className={styles.send}
        icon={<SendIcon size={16} />}
        disabled={!canSend}
        onClick={send}
      />
    </div>
  )
}

/** The first one, whenever others are found. */
function useMarked(found: readonly Mention[]) {
  const [mark, setMark] = useState({ found, at: 0 })
  return [mark.found === found ? mark.at : 0, (at: number) => setMark({ found, at })] as const
}

function putCaretAtEnd(editor: HTMLElement): void {
  editor.focus()
  const selection = document.getSelection()
  selection?.selectAllChildren(editor)
  selection?.collapseToEnd()
}
