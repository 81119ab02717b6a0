import path from 'node:path'

import { defineConfig } from 'vite'

const root = import.meta.dirname

/** The main process for Electron: one file, with only Electron and Node's modules left outside. */
export default defineConfig({
  ssr: { noExternal: true, external: ['electron'] },
  build: {
    ssr: true,
    outDir: path.join(root, 'dist/main'),
    emptyOutDir: true,
    target: 'node24',
    rolldownOptions: { input: path.join(root, 'main/entry-electron.ts') },
  },
})
