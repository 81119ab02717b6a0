import { useState } from 'react'
import type { ReactNode } from 'react'

import { right } from '../../shared/core/result.ts'
import type { AppVars } from '../../shared/frame/app-vars.ts'
import { AppVarsContext } from '../foundation/bridge/app-vars.ts'
import { CurrentNamespace, CurrentUser } from '../foundation/state/state.ts'
import { Section } from '../gallery/sheet.tsx'
import { InstallationEngineContext } from '../installation/engine.ts'
import { controlIdOf } from '../installation/samples/make-known.ts'
import { makeStandInEngine } from '../installation/samples/stand-in-engine.ts'
import { transfer } from '../installation/samples/states.ts'
import { Button } from '../widgets/screen/screen.ts'
import { standInWindow } from '../widgets/stand-in-window.ts'
import { arrangeBuilds, noFilters } from './arrange-builds.ts'
import { TableSection } from './builds-table.tsx'
import { describeDisks } from './disk-figures.ts'
import { MyBuildsDiskUsageSection } from './disk-usage.tsx'
import { makeMyBuild } from './my-build.ts'
import type { MyBuild } from './my-build.ts'
import { makeSample, windows } from './samples/samples.ts'
import type { MyBuildSample } from './samples/samples.ts'

/** Answers every call with null, so all settings have their defaults. */
window.hubShell ??= { ...standInWindow().shell, invoke: async () => right(null) }

const GB = 1024 ** 3
const halfway = { current_byte: 4 * GB, total_byte: 10 * GB, current_files: 40, total_files: 100 }

const samples: MyBuildSample[] = [
  { build: 'harbour-4821-art', state: 'playing', sizeGB: 44.6, installedAt: '2027-01-11T09:02:14' },
  { build: 'harbour-4821-development', state: 'downloading', sizeGB: 41.8 },
  { build: 'harbour-4795-cinematic-capture', sizeGB: 52.3, installedAt: '2027-01-08T21:40:52' },
  { build: 'harbour-4795-ps5-debug', target: 'ps5::x64', sizeGB: 38, installedAt: '2027-01-08T20:15:07' },
  { build: 'harbour-4795-ps5-on-a-devkit', target: 'ps5::x64', isOnConsole: true },
  { build: 'harbour-4760-editor', state: 'broken', sizeGB: 61.2, installedAt: '2027-01-05T08:33:41' },
  { build: 'dedicated', target: 'windows-server::x64', state: 'playing', sizeGB: 6.4 },
  { build: 'cert-2', state: 'verifying', sizeGB: 6.4, installedAt: '2026-12-04T19:12:30' },
  { build: 'plain-preparing', state: 'preparing' },
  { build: 'plain-paused', state: 'paused' },
  { build: 'plain-repairing', state: 'repairing' },
  { build: 'plain-half-repaired', state: 'half repaired' },
  { build: 'smart-queued', isSmart: true, state: 'waiting', isQueued: true },
  { build: 'smart-check-waits', isSmart: true, isQueued: true },
  { build: 'smart-downloading', isSmart: true, state: 'downloading', savedProgress: halfway },
  { build: 'smart-staging', isSmart: true, state: 'staging' },
  { build: 'smart-paused', isSmart: true, state: 'paused', savedProgress: halfway },
  { build: 'on-another-drive', state: 'away' },
  { build: 'deleted-from-the-studio', isDeleted: true },
  { build: 'going', state: 'removing' },
  { build: 'half-gone', state: 'half removed' },
]

const { engine, tell } = makeStandInEngine({
  news: {
    verification: { checked: 27, total: 100 },
    smartStaging: { current: 1, total: 4, current_byte: 3 * GB, total_byte: 4 * GB },
  },
})
for (const build of ['harbour-4821-development', 'plain-paused', 'plain-repairing', 'plain-half-repaired'])
  tell('installation', controlIdOf(build), transfer(26.3 * GB, 41.8 * GB, 92.4 * 1024 ** 2))

const disks = describeDisks(
  {
    'C:': { diskPath: 'C:', size: 953 * GB, free: 241 * GB },
    'D:': { diskPath: 'D:', size: 1863 * GB, free: 734 * GB },
  },
  [{ folder: 'C:\\Builds', bytes: 254 * GB }],
  { folder: 'C:\\Cache', bytes: 86.1 * GB },
)

/** Most builds that members keep are idle. */
const atRest = samples.filter(({ state = 'ready' }) => state === 'ready' || state === 'broken')
const many = Array.from({ length: 300 }, (_, index) =>
  makeSample({ ...atRest[index % atRest.length]!, build: `harbour-${index}` }),
)

const nothing = () => {}

const Table = ({ builds, height }: { builds: readonly MyBuild[] | null; height?: number }) => (
  <div style={{ display: 'flex', flexDirection: 'column', width: 1096, height }}>
    <TableSection
      builds={builds}
      visible={builds ?? []}
      isComplete
      error={null}
      onRefresh={nothing}
      isUninstalling={false}
      onUninstall={nothing}
    />
  </div>
)

/** Sorts the builds as the page does once its data has loaded. */
const arrange = (builds: readonly MyBuild[]) =>
  arrangeBuilds(
    builds.map(({ installed, ...facts }) => makeMyBuild(facts, installed, windows)),
    noFilters,
  )

function Many() {
  const [builds, setBuilds] = useState<readonly MyBuild[] | null>(null)
  return (
    <>
      <Button buttonVariant="secondary" onClick={() => setBuilds(arrange(many))}>
        Show 300 builds
      </Button>
      <Table builds={builds} height={560} />
    </>
  )
}

const Around = ({ children }: { children: ReactNode }) => (
  <AppVarsContext value={{ processInfo: windows } as AppVars}>
    <CurrentUser.Context value={{ userId: 'member', roles: ['admin'] } as never}>
      <CurrentNamespace.Context value="quayside">
        <InstallationEngineContext value={engine}>{children}</InstallationEngineContext>
      </CurrentNamespace.Context>
    </CurrentUser.Context>
  </AppVarsContext>
)

/** The rows of installed builds in every state. */
export default function MyBuildsGallery() {
  return (
    <Around>
      <Section title="Rows">
        <Table builds={samples.map(makeSample)} />
      </Section>
      <Section title="Disks">
        <div style={{ width: 1096 }}>
          <MyBuildsDiskUsageSection disks={disks} />
        </div>
      </Section>
      <Section title="Many">
        <Many />
      </Section>
    </Around>
  )
}
