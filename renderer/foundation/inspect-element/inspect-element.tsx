import './inspect-element.css'
import { useEffect, useState } from 'react'
import { createPortal } from 'react-dom'

import { useAppVars } from '../bridge/app-vars.ts'
import { ownWindow } from '../state/own-window.ts'

interface Point {
  x: number
  y: number
}

/** For developers: a right click opens the way to the developer tools. The page's root draws it once. */
export function InspectElement() {
  const isOffered = useAppVars().vars.DIRECTIVE_DEVELOPMENT_MODE
  return isOffered ? <InspectElementMenu /> : null
}

function InspectElementMenu() {
  const [point, setPoint] = useState<Point | null>(null)

  useEffect(() => {
    const listening = new AbortController()
    const { signal } = listening
    const open = (event: MouseEvent) => {
      event.preventDefault()
      setPoint({ x: event.clientX, y: event.clientY })
    }
    const close = () => setPoint(null)
    window.addEventListener('contextmenu', open, { signal })
    for (const event of ['click', 'keydown', 'blur']) window.addEventListener(event, close, { signal })
    return () => listening.abort()
  }, [])

  if (!point) return null
  return createPortal(
    <button
      type="button"
      className="inspectElement"
      style={{ left: point.x, top: point.y }}
      onClick={() => void ownWindow.inspectElement(point)}
    >
      Inspect element
    </button>,
    document.body,
  )
}
