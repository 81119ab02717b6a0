import { Component, useState } from 'react'
import type { ReactNode } from 'react'

import styles from './answer.module.css'
import { Block } from './block.tsx'
import { cutBlocks, isCodeOpen, listBlocks, NO_BLOCKS, withoutDeepNesting } from './blocks.ts'
import { GrowthContext } from './code-block.tsx'
import type { Growth } from './code-block.tsx'

const whole: Growth = { isGrowing: false, isOpen: false }
const settled: Growth = { isGrowing: true, isOpen: false }
const open: Growth = { isGrowing: true, isOpen: true }

/**
 * Shows a block as plain text if it can't be drawn, for example a word between thousands of asterisks. Otherwise the
 * error would take down the whole page.
 */
class OrAsWritten extends Component<{ text: string; children: ReactNode }> {
  override state = { hasFailed: false }
  static getDerivedStateFromError = () => ({ hasFailed: true })

  override render(): ReactNode {
    return this.state.hasFailed ? <p>{this.props.text}</p> : this.props.children
  }
}

interface MarkdownContentProps {
  text: string
  isGrowing?: boolean
}

/** Draws markdown. While the text grows, only its last block is drawn again. */
export function MarkdownContent({ text: written, isGrowing = false }: MarkdownContentProps) {
  const text = withoutDeepNesting(written)
  const [known, setKnown] = useState(NO_BLOCKS)
  const blocks = known.text === text ? known : cutBlocks(text, known)
  if (blocks !== known) setKnown(blocks)
  const texts = listBlocks(blocks)
  const growthOf = (block: string, at: number) => {
    if (!isGrowing) return whole
    return at === texts.length - 1 && isCodeOpen(block) ? open : settled
  }
  return (
    <div className={styles.answer}>
      {texts.map((block, at) => (
        // Blocks never change their order.
        // oxlint-disable-next-line react/no-array-index-key
        <GrowthContext key={at} value={growthOf(block, at)}>
          <OrAsWritten text={block}>
            <Block text={block} />
          </OrAsWritten>
        </GrowthContext>
      ))}
    </div>
  )
}
