import clsx from 'clsx'
import { useEffect, useId, useRef, useState } from 'react'
import type { KeyboardEvent } from 'react'

import type { Mention } from '../../../shared/text/mentions.ts'
import type { GameKey } from '../../foundation/backend/backend.ts'
import { SendIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import styles from './composer.module.css'
import { findTypedMention, placeMention, readText } from './editor-text.ts'
import { MentionDropdown, optionId } from './mention-dropdown.tsx'
import { useMentions } from './use-mentions.ts'

interface ComposerProps {
  game: GameKey
  /** Nothing can be sent while an answer is in progress. */
  isBusy: boolean
  onSend(message: string): void
}

/**
 * The browser's own editor holds the text. So chips are deleted as a whole, undo restores them, and pasted content
 * becomes plain text.
 */
export function Composer({ game, isBusy, onSend }: ComposerProps) {
  const editor = useRef<HTMLDivElement>(null)
  const listId = useId()
  const [text, setText] = useState('')
  const { typed, setTyped, found, isLoading } = useMentions(game)
  const isMentioning = typed !== null && !isBusy
  const [marked, setMarked] = useMarked(found)
  const invitation = t('aiPopup.composer.placeholder')
  const canSend = !isBusy && text.trim() !== ''

  useEffect(() => putCaretAtEnd(editor.current!), [])
  useEffect(() => {
    // Don't take the focus from a member who has moved on to something else.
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
    // Shift+Enter breaks the line. During text composition (IME), Enter only finishes the word.
    if (!act || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    act()
  }

  return (
    <div className={styles.composer}>
      {isMentioning && (
        <MentionDropdown
          id={listId}
          mentions={found}
          marked={marked}
          isLoading={isLoading}
          onChoose={choose}
        />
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
        // Not `editor.current`: undo also reaches the editor of a hidden panel, and then the ref is null.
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

/** The marked suggestion. Each new list starts with the first one. */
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
