/**
 * One set of listeners on the document serves every tooltip of the page. An anchor names its tooltip in
 * "data-for", in "data-tooltip-id" or with its own id, and may come and go at any time.
 */
export interface RegisteredTooltip {
  id: string
  /** Asked at every event, so that a change of the owner's properties costs nothing. */
  readSettings(): TooltipSettings
  /** Draws the bubble beside the anchor, or takes it away. */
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
  /** While the bubble is open. */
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

/** Returns its stop. Of several tooltips with one id, the newest serves the anchors. */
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

/** Closes the tooltips whose anchor has left the page or needs none any more. */
export function rescanTooltips(): void {
  for (const entry of openEntries) {
    const { anchor, tooltip } = entry
    if (!anchor?.isConnected || !tooltip.readSettings().isShownFor(anchor)) hide(entry)
  }
}

/** Whether a bubble would open beside this very element under the pointer. */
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

/** A field counts as reached by key however it got the focus, and nobody wants a hint over what they type. */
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

/** The nearest anchor that has something to show: a text that fits leaves the word to what stands around it. */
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

/** A tooltip waits for one thing at a time: what comes next replaces it. */
function runAfter(entry: Entry, delayMs: number, run: () => void) {
  stopWaiting(entry)
  if (delayMs === 0) run()
  else entry.timer = setTimeout(run, delayMs)
}

function stopWaiting(entry: Entry) {
  clearTimeout(entry.timer)
}
