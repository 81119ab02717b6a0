import { useState } from 'react'

import { Spinner } from '../../widgets/screen/screen.ts'
import styles from './preview.module.css'

/**
 * Runs a page that the assistant has written. Its frame has a policy of its own, since the hub's forbids every script
 * but the hub's; and no origin, so that it reaches neither the hub nor what the hub has stored.
 */
export function HtmlFrame({ html }: { html: string }) {
  // It loads twice: first empty, and then as the page that it has been told.
  const [loads, setLoads] = useState(0)
  return (
    <div className={styles.stage}>
      <iframe
        title="Preview"
        sandbox="allow-scripts"
        src="./preview.html"
        className={styles.frame}
        onLoad={({ currentTarget: { contentWindow } }) => {
          setLoads(loads + 1)
          // A frame without an origin can only be named by "*". The message goes to this frame alone.
          if (loads === 0) contentWindow?.postMessage(html, '*')
        }}
      />
      {loads < 2 && (
        <div className={styles.overlay}>
          <Spinner size="lg" />
        </div>
      )}
    </div>
  )
}
