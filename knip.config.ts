import type { KnipConfig } from 'knip'

/** Folders that still wait for the screens that use them. The list grows shorter with each feature. */
const waiting = [
  'shared/!(devkits|installers)/**/*.ts',
  'renderer/{icons,widgets}/**/*.{ts,tsx}',
  'renderer/foundation/{analytics,customization,overlay,state,validation,vocabulary}/**/*.{ts,tsx}',
  'renderer/installation-orchestration/installation-orchestration.ts',
  'renderer/installation-orchestration/{automation/automation,cache/cache}.ts',
  'renderer/page-shell/{data,events,frame,game-choice,hooks,links,shared-state,sidebar,symbols}/**/*.{ts,tsx}',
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
    ...waiting,
  ],
  project: ['{main,worker,scripts,studio,test,shared,renderer}/**/*.{ts,tsx,cts}'],
  vite: { config: ['vite.config.ts', 'vite.main.config.ts'] },
  exclude: ['types', 'enumMembers', 'duplicates'],
  ignoreExportsUsedInFile: true,
  ignoreDependencies: [
    'oxlint',
    'oxlint-tsgolint',
    '@fontsource-variable/ibm-plex-sans',
    '@fontsource/ibm-plex-mono',
  ],
  ignoreBinaries: ['apt-get'],
} satisfies KnipConfig
