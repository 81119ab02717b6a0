import { PopupTooltip } from '../../foundation/overlay/overlay.ts'
import { writeMention } from '../../../shared/text/mentions.ts'
import type { Mention } from '../../../shared/text/mentions.ts'
import styles from './composer.module.css'

const LONGEST_LABEL = 40
const TOOLTIP_ID = 'mention-tooltip'

/** Shortens a long label. The tooltip then shows all of it. */
function describeChip({ type, label }: Omit<Mention, 'id'>) {
  const isLong = label.length > LONGEST_LABEL
  return {
    text: type + (isLong ? `${label.slice(0, LONGEST_LABEL - 3)}...` : label),
    attributes: { class: styles.mention, 'data-for': TOOLTIP_ID, 'data-tip': isLong ? label : '' },
  }
}

export function MentionChip(mention: Omit<Mention, 'id'>) {
  const { text, attributes } = describeChip(mention)
  const { class: className, ...others } = attributes
  return (
    <span className={className} {...others}>
      {text}
    </span>
  )
}

/** The same chip as a plain DOM element, since React doesn't manage the editor's content. */
export function makeChip(mention: Mention): HTMLElement {
  const { text, attributes } = describeChip(mention)
  const chip = document.createElement('span')
  for (const [name, value] of Object.entries(attributes)) chip.setAttribute(name, value)
  chip.contentEditable = 'false'
  chip.dataset['mention'] = writeMention(mention)
  chip.textContent = text
  return chip
}

/** One tooltip for all chips, including those in the editor. */
export const MentionTooltip = () => <PopupTooltip id={TOOLTIP_ID} getContent={(label) => label} />
