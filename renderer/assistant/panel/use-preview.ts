import { useCallback, useState } from 'react'

import { linesOf } from '../conversation/conversation.ts'
import type { Conversation } from '../conversation/conversation.ts'
import { findNewestHtml } from '../preview/newest-html.ts'

/** Either a page that the member has opened, or the newest page in this line of the conversation. */
type Preview = { html: string } | { line: number }

/** While the preview is open, it switches to each new page that the assistant writes. */
export function usePreview(conversation: Conversation) {
  const [preview, setPreview] = useState<Preview | null>(null)
  const { said, answer } = conversation
  const isFollowing = preview && 'line' in preview && preview.line === said.length
  if (preview && answer && !isFollowing && findNewestHtml(answer.text)) setPreview({ line: said.length })

  function findPage() {
    if (!preview) return null
    if ('html' in preview) return { html: preview.html, isOpen: false }
    return findNewestHtml(linesOf(conversation)[preview.line]?.content)
  }
  const page = findPage()
  return {
    page: page && { code: page.html, isStreaming: page.isOpen && answer !== null },
    show: useCallback((html: string) => setPreview({ html }), []),
    close: useCallback(() => setPreview(null), []),
  }
}
