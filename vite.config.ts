import { createHash } from 'node:crypto'
import path from 'node:path'

import { defineConfig } from 'vite'

const root = import.meta.dirname

/** The written class name, then five characters that tell two sheets apart. Styles rely on names staying readable. */
function scopedClassName(name: string, file: string): string {
  const sheet = path.relative(root, file.split('?')[0] ?? file)
  return `${name}--${createHash('sha256').update(sheet).digest('hex').slice(0, 5)}`
}

/** Members get the hub's one page; tests also want the widgets and the proxies by themselves. */
const TEST_PAGES = {
  gallery: path.join(root, 'renderer/gallery/gallery.html'),
  proxies: path.join(root, 'renderer/testing/proxies.html'),
}

export default defineConfig(({ mode }) => ({
  root: path.join(root, 'renderer'),
  base: './',
  build: {
    outDir: path.join(root, 'dist/page'),
    emptyOutDir: true,
    target: 'chrome140',
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      // Packages mark their client side for servers that render pages; there is none here.
      onLog: (level, log, report) => {
        if (log.code !== 'MODULE_LEVEL_DIRECTIVE') report(level, log)
      },
      // The widgets have one door. Each page takes along only those that it uses, with their styles.
      treeshake: { moduleSideEffects: [{ test: /renderer\/widgets\/.*\.tsx?$/, sideEffects: false }] },
      input: {
        index: path.join(root, 'renderer/index.html'),
        ...(mode === 'testing' && TEST_PAGES),
      },
    },
  },
  css: { modules: { generateScopedName: scopedClassName } },
}))
