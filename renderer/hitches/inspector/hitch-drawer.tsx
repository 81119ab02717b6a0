/*
 * Wraps `HitchInspector` in a dialog whose header sums up the hitch from its list row, so the
 * header needs no request. The inspector loads the rest itself. The drawer keeps no open state:
 * dismissing the dialog and closing it from the header both call `onClose`, and the parent has to
 * remove it.
 */
import type { HitchListItem } from '../../../shared/api/hitches/records.ts'
import { Dialog, DialogBody, DialogHeader, Text } from '../../widgets/screen/screen.ts'
import { ShortId } from '../marks.tsx'
import styles from './hitch-drawer.module.css'
import { HitchInspector } from './inspector.tsx'

interface HitchDrawerProps {
  gameId: string
  hitchListItem: HitchListItem
  onClose(): void
}

/** Shows the details of a hitch at the right edge of the window, over the list. */
export function HitchDrawer({ gameId, hitchListItem, onClose }: HitchDrawerProps) {
  const { id, duration_ms, min_fps, bottleneck } = hitchListItem
  // A missing bottleneck is filtered out, so no separator is left dangling: "412ms · 11 FPS · GPU"
  // or just "412ms · 11 FPS".
  const facts = [`${duration_ms}ms`, `${min_fps} FPS`, bottleneck].filter(Boolean).join(' · ')
  return (
    <Dialog
      overlayClassName={styles.ground}
      className={styles.drawer}
      onDismiss={onClose}
      dialogHeader={
        <DialogHeader
          className={styles.head}
          onClose={onClose}
          title={
            <span className={styles.title}>
              <ShortId id={id} />
              <Text className={styles.facts}>{facts}</Text>
            </span>
          }
        />
      }
      dialogBody={
        <DialogBody>
          <HitchInspector gameId={gameId} hitchListItem={hitchListItem} hasLinks />
        </DialogBody>
      }
    />
  )
}
