import { useAppVars } from '../foundation/bridge/app-vars.ts'
import styles from './root.module.css'

export function Root() {
  const { vars } = useAppVars()
  return (
    <main className={styles['root']}>
      <h1>
        {vars.PRODUCT_NAME} v.{vars.APP_VERSION}
      </h1>
      <p>The screens are still to come.</p>
    </main>
  )
}
