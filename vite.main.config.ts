import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { defineConfig, transformWithOxc } from 'vite'
import type { Plugin } from 'vite'

const root = import.meta.dirname

/** Scripts that Electron starts by themselves: each stays a file of its own, as CommonJS. */
const SCRIPTS = ['preload', 'script-runner']

async function compileScript(name: string): Promise<string> {
  const source = path.join(root, `main/shell/electron/${name}.cts`)
  const { code } = await transformWithOxc(await readFile(source, 'utf8'), source, { lang: 'ts' })
  // Their type imports leave a mark of a module behind, which no CommonJS file may hold.
  return code.replace(/^export \{\};?$/m, '')
}

function ownScripts(): Plugin {
  return {
    name: 'own-scripts',
    async generateBundle() {
      for (const name of SCRIPTS) {
        this.emitFile({ type: 'asset', fileName: `${name}.cjs`, source: await compileScript(name) })
      }
    },
  }
}

/** The main process for Electron: bundled, with only Electron and Node's modules left outside. */
export default defineConfig({
  plugins: [ownScripts()],
  ssr: { noExternal: true, external: ['electron'] },
  build: {
    ssr: true,
    outDir: path.join(root, 'dist/main'),
    emptyOutDir: true,
    target: 'node24',
    rolldownOptions: { input: path.join(root, 'main/entry-electron.ts') },
  },
})
