import type { KnipConfig } from 'knip'

/**
 * Modules that offer a complete set, so that the next screen finds what it needs. Some of their exports are not used
 * yet.
 */
const vocabulary = [
  'shared/{api,core,text}/**/*.ts',
  'shared/{bridge/wire,devkits/notices/records,frame/devkit-target,frame/platforms,request/search-params}.ts',
  'renderer/{icons,widgets}/**/*.{ts,tsx}',
  'renderer/foundation/{overlay,validation,vocabulary}/**/*.{ts,tsx}',
  'renderer/foundation/{analytics/analytics,customization/customization,state/state}.{ts,tsx}',
  'renderer/installation-orchestration/{installation-orchestration,cache/cache}.ts',
  'renderer/page-shell/data/**/*.ts',
  'renderer/page-shell/hooks/{available-disk,selected-file}.ts',
  'renderer/page-shell/shared-state/query-memory.ts',
]

export default {
  entry: [
    'main/entry-*.ts',
    'main/shell/electron/*.cts',
    'renderer/gallery/gallery.tsx',
    'renderer/testing/proxies.ts',
    'worker/*.ts',
    'renderer/page.tsx',
    'renderer/**/*.gallery.tsx',
    'studio/main.ts',
    'scripts/**/*.ts',
    'test/**/*.ts',
    'renderer/**/*.css.d.ts',
    ...vocabulary,
  ],
  project: ['{main,worker,scripts,studio,test,shared,renderer}/**/*.{ts,tsx,cts}'],
  vite: { config: ['vite.config.ts', 'vite.main.config.ts'] },
  exclude: ['enumMembers', 'duplicates'],
  ignoreExportsUsedInFile: true,
  ignoreDependencies: [
    'oxlint',
    'oxlint-tsgolint',
    '@fontsource-variable/ibm-plex-sans',
    '@fontsource/ibm-plex-mono',
  ],
  ignoreBinaries: ['apt-get'],
} satisfies KnipConfig
