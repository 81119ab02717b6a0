import type { ReactNode } from 'react'

import { PlatformSymbol } from '../foundation/platforms/platforms.ts'
import styles from './platform-tiles.module.css'

/** One hollow tile for each planned platform. */
export const Tiles = ({ children }: { children: ReactNode }) => <div className={styles.tiles}>{children}</div>

export const Tile = ({ platform, children }: { platform?: string; children: ReactNode }) => (
  <span className={styles.tile}>
    {platform && <PlatformSymbol platform={platform} size={16} />}
    {children}
  </span>
)
