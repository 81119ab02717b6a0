import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { defineConfig, transformWithOxc } from 'vite'
import type { Plugin } from 'vite'

const root = import.meta.dirname

/** The page's preload script stays a file of its own: Electron loads it into the page, as CommonJS. */
function preloadScript(): Plugin {
  const source = path.join(root, 'main/shell/electron/preload.cts')
  return {
    name: 'preload-script',
    async generateBundle() {
      const { code } = await transformWithOxc(await readFile(source, 'utf8'), source, { lang: 'ts' })
      // Its type imports leave a mark of a module behind, which no CommonJS file may hold.
      const script = code.replace(/^export \{\};?$/m, '')
      this.emitFile({ type: 'asset', fileName: 'preload.cjs', source: script })
    },
  }
}

/** The main process for Electron: bundled, with only Electron and Node's modules left outside. */
export default defineConfig({
  plugins: [preloadScript()],
  ssr: { noExternal: true, external: ['electron'] },
  build: {
    ssr: true,
    outDir: path.join(root, 'dist/main'),
    emptyOutDir: true,
    target: 'node24',
    rolldownOptions: { input: path.join(root, 'main/entry-electron.ts') },
  },
})
