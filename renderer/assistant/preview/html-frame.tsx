import { useRef } from 'react'

import styles from './preview.module.css'

/**
 * Runs a page that the assistant has written. Its frame has a policy of its own, since the hub's forbids every script
 * but the hub's; and no origin, so that it reaches neither the hub nor what the hub has stored.
 */
export function HtmlFrame({ html }: { html: string }) {
  const isTold = useRef(false)
  return (
    <iframe
      title="Preview"
      sandbox="allow-scripts"
      src="./preview.html"
      className={styles.frame}
      // Loads twice: first empty, and then as the page that it has been told.
      onLoad={({ currentTarget: { contentWindow } }) => {
        if (isTold.current) return
        isTold.current = true
        // A frame without an origin can only be named by "*". The message goes to this frame alone.
        contentWindow?.postMessage(html, '*')
      }}
    />
  )
}
