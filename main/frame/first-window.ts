import type { Feature } from './hub.ts'

const WINDOW_BACKGROUND = '#333333'

/** The page loads while the services after it start; its early requests wait for them. */
export const firstWindow: Feature = {
  name: 'window',
  start({ shell }) {
    shell.createWindow({ show: true, background: WINDOW_BACKGROUND }).load().catch(console.error)
  },
}
