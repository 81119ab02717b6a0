import type { ReactNode } from 'react'

import { Dialog, DialogText } from '../app/dialogs/dialog.tsx'
import { ThreeDotsLoading } from '../corelib/waiting/three-dots-loading.tsx'
import styles from './waiting-dialog.module.css'

/** Blocks the page while work is running. It has no buttons: its owner unmounts it. */
export const WaitingDialog = ({ title, message }: { title: ReactNode; message?: ReactNode }) => (
  <Dialog
    className={styles.waiting}
    dialogBody={
      <div role="status" className={styles.body}>
        <ThreeDotsLoading />
        <b>
          <DialogText>{title}</DialogText>
        </b>
        {message && <span>{message}</span>}
      </div>
    }
  />
)
