import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { defineConfig, transformWithOxc } from 'vite'
import type { Plugin } from 'vite'

const root = import.meta.dirname

/** Electron loads these scripts itself, so each one stays a separate CommonJS file. */
const SCRIPTS = ['preload', 'script-runner']

async function compileScript(name: string): Promise<string> {
  const source = path.join(root, `main/shell/electron/${name}.cts`)
  const { code } = await transformWithOxc(await readFile(source, 'utf8'), source, { lang: 'ts' })
  // Type-only imports leave an empty `export {}` behind, which is a syntax error in a CommonJS file.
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

/** Builds the main process for Electron as a bundle. Only Electron and Node's own modules stay outside. */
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
