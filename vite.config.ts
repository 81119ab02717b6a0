import { createHash } from 'node:crypto'
import path from 'node:path'

import { defineConfig } from 'vite'

const root = import.meta.dirname

/**
 * Keeps the class name readable, since some styles match it, and adds five characters so that equal names of two style
 * sheets differ.
 */
function scopedClassName(name: string, file: string): string {
  const sheet = path.relative(root, file.split('?')[0] ?? file)
  return `${name}--${createHash('sha256').update(sheet).digest('hex').slice(0, 5)}`
}

/** Members get only the hub's page. Tests also need the widgets and the proxies on pages of their own. */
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
      // Packages mark their client code with "use client" for server rendering, which the hub does not use.
      onLog: (level, log, report) => {
        if (log.code !== 'MODULE_LEVEL_DIRECTIVE') report(level, log)
      },
      // All widgets are imported through one file. With this, each page bundles only those that it uses, with their
      // styles.
      treeshake: { moduleSideEffects: [{ test: /renderer\/widgets\/.*\.tsx?$/, sideEffects: false }] },
      input: {
        index: path.join(root, 'renderer/index.html'),
        ...(mode === 'testing' && TEST_PAGES),
      },
    },
  },
  css: { modules: { generateScopedName: scopedClassName } },
}))
