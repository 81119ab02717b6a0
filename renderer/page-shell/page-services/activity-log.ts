/** Logs for support which controls the member clicks and in which fields they type, but never the typed text. */
import { useEffect, useEffectEvent } from 'react'
import { useLocation } from 'react-router'

import { debounce } from '../../foundation/helpers/debounce.ts'
import { userTrackLogger } from '../../foundation/logging/page-logger.ts'
import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'

const ATTRIBUTES = ['id', 'name', 'type', 'role', 'title', 'aria-label', 'placeholder', CLICK_DATA_ATTRIBUTE]
/** Clicks on larger elements aren't logged, because they say nothing. */
const LONGEST_MARKUP = 2000
const END_OF_TYPING_MS = 1000

/** A click on a button's icon counts as a click on the button. */
function findControl(target: Element): Element {
  let element = target.closest('button') ?? target
  for (let icon; (icon = element.closest('svg, i'));) element = icon.parentElement ?? document.body
  return element
}

/** Returns the elements from the body's child down to this one. */
function pathTo(element: Element): Element[] {
  const parent = element.parentElement
  return parent && parent !== document.body ? [...pathTo(parent), element] : [element]
}

export function describeActivity(event: 'click' | 'keyup', target: Element) {
  const control = findControl(target)
  const path = pathTo(target)
  const join = (names: (string | null)[]) => names.filter(Boolean).join(' > ').toLowerCase()
  const hasWords = event === 'click' && control.matches('button, a')
  return {
    event,
    name: control.tagName.toLowerCase(),
    attributes: ATTRIBUTES.flatMap((name) => {
      const value = control.getAttribute(name)
      return value === null ? [] : [{ [name]: value }]
    }),
    path: {
      tagName: join(path.map(({ tagName }) => tagName)),
      className: join(path.map((element) => element.getAttribute('class'))),
    },
    ...(hasWords && { textContent: control.textContent }),
  }
}

export function useUserActivityLogger(): void {
  const location = useLocation()
  const log = useEffectEvent((event: 'click' | 'keyup', target: Element) =>
    userTrackLogger({ ...describeActivity(event, target), location }),
  )
  useEffect(() => {
    const logTyping = debounce((target: Element) => log('keyup', target), END_OF_TYPING_MS)
    const onClick = ({ target }: MouseEvent) => {
      if (target instanceof Element && target.outerHTML.length < LONGEST_MARKUP) log('click', target)
    }
    const onKeyUp = ({ target }: KeyboardEvent) => {
      if (target instanceof Element && target.matches('input, textarea')) logTyping(target)
    }
    document.body.addEventListener('click', onClick)
    document.body.addEventListener('keyup', onKeyUp)
    return () => {
      document.body.removeEventListener('click', onClick)
      document.body.removeEventListener('keyup', onKeyUp)
    }
  }, [])
}
