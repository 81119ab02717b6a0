import { useState } from 'react'

import { Spinner } from '../../widgets/screen/screen.ts'
import styles from './preview.module.css'

/**
 * Runs a web page that the assistant has written. The frame needs its own security policy, since the hub's policy
 * blocks all foreign scripts. It has no origin, so it can access neither the hub nor its stored data.
 */
export function HtmlFrame({ html }: { html: string }) {
  // The frame loads twice: first the empty page, then the page from the message.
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
          // Only "*" addresses a frame without an origin. The message still goes to this frame alone.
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
