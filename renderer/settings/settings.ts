/** The settings of this machine, and the screen on which the first of them are chosen. */
export { DownloadFolderGate } from './first-start/download-folder-gate.tsx'
export { FolderField } from './folder-field.tsx'
