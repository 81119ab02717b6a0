/**
 * One set of listeners on the document serves all tooltips of the page. An anchor refers to its tooltip by `data-for`,
 * `data-tooltip-id` or its own id, and may be added or removed at any time.
 */
export interface RegisteredTooltip {
  id: string
  /** Read at every event, so that changed props need no new registration. */
  readSettings(): TooltipSettings
  /** Shows the bubble beside the anchor, or hides it for null. */
  draw(anchor: Element | null): void
  hasInBubble(element: Element): boolean
}

export type TooltipEvent = 'hover' | 'click' | 'focus'

export interface TooltipSettings {
  event: TooltipEvent
  delayShowMs: number
  delayHideMs: number
  isShownFor(anchor: Element): boolean
  afterHide?(): void
}

interface Entry {
  tooltip: RegisteredTooltip
  /** Null while the bubble is closed. */
  anchor: Element | null
  timer?: ReturnType<typeof setTimeout>
}

interface Binding {
  entry: Entry
  anchor: Element
}

const entriesById = new Map<string, readonly Entry[]>()
const openEntries = new Set<Entry>()
let pointed: Binding | null = null
let focused: Binding | null = null
let listeners: AbortController | null = null

/** Returns a function that removes the tooltip. With several tooltips of the same id, the newest one is used. */
export function registerTooltip(tooltip: RegisteredTooltip): () => void {
  const entry: Entry = { tooltip, anchor: null }
  entriesById.set(tooltip.id, [entry, ...(entriesById.get(tooltip.id) ?? [])])
  listeners ??= listen()
  return () => forget(entry)
}

function forget(entry: Entry) {
  const { id } = entry.tooltip
  stopWaiting(entry)
  if (openEntries.delete(entry)) entry.tooltip.draw(null)
  if (pointed?.entry === entry) pointed = null
  if (focused?.entry === entry) focused = null

  const others = entriesById.get(id)?.filter((other) => other !== entry) ?? []
  if (others.length > 0) entriesById.set(id, others)
  else entriesById.delete(id)
  if (entriesById.size > 0) return
  listeners?.abort()
  listeners = null
}

/** Closes every open tooltip. */
export function hideTooltips(): void {
  openEntries.forEach(hide)
}

/** Closes tooltips whose anchor was removed or no longer needs one. */
export function rescanTooltips(): void {
  for (const entry of openEntries) {
    const { anchor, tooltip } = entry
    if (!anchor?.isConnected || !tooltip.readSettings().isShownFor(anchor)) hide(entry)
  }
}

/** Whether hovering this element opens a tooltip of its own, not one of an outer element. */
export const hasTooltip = (anchor: Element): boolean => findEntry(anchor, 'hover') !== undefined

function listen(): AbortController {
  const controller = new AbortController()
  const options = { signal: controller.signal, capture: true, passive: true }
  document.addEventListener('mouseover', followPointer, options)
  document.documentElement.addEventListener('mouseleave', leavePage, { signal: controller.signal })
  document.addEventListener('focusin', followFocus, options)
  document.addEventListener('focusout', leaveFocus, options)
  document.addEventListener('click', followClick, options)
  document.addEventListener('keydown', hideOnEscape, options)
  return controller
}

function followPointer({ target }: MouseEvent) {
  if (!(target instanceof Element)) return
  const next = findBubble(target) ?? findAnchor(target, 'hover')
  const isStill = next !== null && next.entry === pointed?.entry && next.anchor === pointed.anchor
  if (isStill) return keepOpen(next)
  if (pointed) leave(pointed)
  if (next) enter(next)
  pointed = next
}

function leavePage() {
  if (pointed) leave(pointed)
  pointed = null
}

function followFocus({ target }: FocusEvent) {
  if (!(target instanceof Element)) return
  focused = findAnchor(target, 'focus') ?? (isReachedByKey(target) ? findAnchor(target, 'hover') : null)
  if (focused) enter(focused)
}

function leaveFocus() {
  if (focused) leave(focused)
  focused = null
}

/**
 * Leaves out text fields: they match `:focus-visible` even after a click, and a tooltip would cover what the member
 * types.
 */
const isReachedByKey = (element: Element): boolean =>
  element.matches(':focus-visible') && !element.matches('input, textarea, [contenteditable]')

function followClick({ target }: MouseEvent) {
  if (!(target instanceof Element) || findBubble(target)) return
  const clicked = findAnchor(target, 'click')
  const isOpen = clicked !== null && clicked.entry.anchor === clicked.anchor
  for (const entry of openEntries) if (entry.tooltip.readSettings().event === 'click') hide(entry)
  if (clicked && !isOpen) enter(clicked)
}

function hideOnEscape({ key }: KeyboardEvent) {
  if (key === 'Escape') hideTooltips()
}

/**
 * The nearest anchor with something to show. A text that is not cut off has no tooltip, so an outer anchor's one
 * opens.
 */
function findAnchor(target: Element, event: TooltipEvent): Binding | null {
  for (let anchor: Element | null = target; anchor; anchor = anchor.parentElement) {
    const entry = findEntry(anchor, event)
    if (entry) return { entry, anchor }
  }
  return null
}

function findEntry(anchor: Element, event: TooltipEvent): Entry | undefined {
  const id = anchor.getAttribute('data-for') ?? anchor.getAttribute('data-tooltip-id') ?? anchor.id
  return entriesById.get(id)?.find(({ tooltip }) => {
    const settings = tooltip.readSettings()
    return settings.event === event && settings.isShownFor(anchor)
  })
}

function findBubble(target: Element): Binding | null {
  for (const entry of openEntries) {
    if (entry.anchor && entry.tooltip.hasInBubble(target)) return { entry, anchor: entry.anchor }
  }
  return null
}

function enter(binding: Binding) {
  const { entry, anchor } = binding
  if (entry.anchor === anchor) return keepOpen(binding)
  runAfter(entry, entry.tooltip.readSettings().delayShowMs, () => {
    entry.anchor = anchor
    openEntries.add(entry)
    entry.tooltip.draw(anchor)
  })
}

function keepOpen({ entry }: Binding) {
  if (entry.anchor) stopWaiting(entry)
}

function leave({ entry }: Binding) {
  runAfter(entry, entry.tooltip.readSettings().delayHideMs, () => hide(entry))
}

function hide(entry: Entry) {
  stopWaiting(entry)
  if (!openEntries.delete(entry)) return
  entry.anchor = null
  entry.tooltip.draw(null)
  entry.tooltip.readSettings().afterHide?.()
}

/** Each tooltip has one timer: the next call replaces it. */
function runAfter(entry: Entry, delayMs: number, run: () => void) {
  stopWaiting(entry)
  if (delayMs === 0) run()
  else entry.timer = setTimeout(run, delayMs)
}

function stopWaiting(entry: Entry) {
  clearTimeout(entry.timer)
}
