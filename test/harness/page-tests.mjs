// Page tests are checked against the browser's types, the main process against Node's. This door carries only
// what both know: its declarations tell as much of the hub and the studio as page tests need.
export { startTestHub } from './hub.ts'
export { startStudio } from '../../studio/studio.ts'
export { manualClock } from '../clock.ts'
