import type { ReactNode } from 'react'

import type { CheckAvailableDiskSpace } from '../../shared/installers/disk-check.ts'
import { right } from '../../shared/core/result.ts'
import { Section } from '../gallery/sheet.tsx'
import { DialogRootElement } from '../widgets/screen/screen.ts'
import { Stage } from '../widgets/stage.tsx'
import { standInWindow } from '../widgets/stand-in-window.ts'
import { DeleteBuildDialog, DeleteBuildErrorDialog } from './dialogs/delete-build-dialogs.tsx'
import { GameInstallationDownloadingErrorDetailDialog } from './dialogs/error-detail-dialog.tsx'
import { InstallationInstallModal } from './dialogs/install-dialog.tsx'
import { InsufficientDiskStorageDialog } from './dialogs/insufficient-storage-dialog.tsx'
import { PlayErrorDialog } from './dialogs/play-error-dialog.tsx'
import { ReleaseNotesDialog } from './dialogs/release-notes-dialog.tsx'
import { RenameFolderDialog } from './dialogs/rename-folder-dialog.tsx'
import { UpdateAvailableDialog } from './dialogs/update-available-dialog.tsx'
import { InstallationEngineContext } from './engine.ts'
import { orderOf } from './jobs/orders.ts'
import { makeKnown } from './samples/make-known.ts'
import { makeStandInEngine } from './samples/stand-in-engine.ts'

window.hubShell ??= { ...standInWindow().shell, invoke: async () => 'D:\\Kelvo\\Builds' }

const GB = 1024 ** 3
const nothing = () => {}
const question = { answer: async () => {}, close: nothing, isBusy: false }
const order = orderOf(makeKnown({ track: 'Shipping' }).installation)!

const stage: CheckAvailableDiskSpace = {
  driveLetter: 'd:',
  usage: 'stage',
  isInsufficient: false,
  requiredSpace: 44.6 * GB,
  availableSpace: 712 * GB,
}
const cache: CheckAvailableDiskSpace = {
  driveLetter: 'c:',
  usage: 'cache',
  isInsufficient: false,
  requiredSpace: 11.7 * GB,
  availableSpace: 241 * GB,
}
const fullStage = { ...stage, isInsufficient: true, availableSpace: 18.3 * GB }
const fullCache = { ...cache, isInsufficient: true, availableSpace: 9.4 * GB }

interface ShownProps {
  drives?: CheckAvailableDiskSpace[]
  height?: number
  children: ReactNode
}

function Shown({ drives = [stage], height = 340, children }: ShownProps) {
  const { engine } = makeStandInEngine({ apis: { checkRoom: async () => right(drives) } })
  return (
    <Stage height={height}>
      {(element) => (
        <InstallationEngineContext value={engine}>
          <DialogRootElement.Provide value={element}>{children}</DialogRootElement.Provide>
        </InstallationEngineContext>
      )}
    </Stage>
  )
}

const next = makeKnown({ build: 'harbour-4821' }).installation.destination!.build
const NOTES = `Tide solver sleeps later, so docks no longer drop their hulls.
New lighthouse pass for the harbour at night.
Known: the ferry horn plays twice after loading a save.`

const install = <InstallationInstallModal order={order} {...question} />

/** The dialogs of the cards. */
export default function CardDialogsPage() {
  return (
    <>
      <Section title="Download">
        <Shown>{install}</Shown>
        <Shown>
          <InstallationInstallModal order={order} {...question} isBusy />
        </Shown>
        <Shown drives={[fullStage, fullCache]} height={460}>
          {install}
        </Shown>
        <Shown
          drives={[
            { ...stage, availableSpace: 0, isGetAvailableDiskError: true },
            { ...cache, requiredSpace: 0, isGetDownloadInfoError: true },
          ]}
        >
          {install}
        </Shown>
      </Section>
      <Section title="Update">
        <Shown drives={[stage, cache]}>
          <UpdateAvailableDialog order={order} buildSize={GB} folder="D:\Kelvo" {...question} />
        </Shown>
      </Section>
      <Section title="Release notes">
        <Shown height={400}>
          <ReleaseNotesDialog
            installed={{
              ...next,
              build_name: 'harbour-4795',
              release_notes: 'Fog over the strait, first pass.',
            }}
            next={{ ...next, release_notes: NOTES }}
            onClose={nothing}
          />
        </Shown>
        <Shown>
          <ReleaseNotesDialog installed={next} next={next} onClose={nothing} />
        </Shown>
      </Section>
      <Section title="What went wrong">
        <Shown height={360}>
          <InsufficientDiskStorageDialog
            gameName="Ferrow Isle"
            isDownload
            availableDisk={[fullStage, cache]}
            {...question}
          />
        </Shown>
        <Shown>
          <GameInstallationDownloadingErrorDetailDialog
            errorDetail={JSON.stringify([{ sign: 'PatchErrorFileWrite', data: { code: 'ENOSPC' } }], null, 2)}
            onClose={nothing}
          />
        </Shown>
        <Shown>
          <PlayErrorDialog entryFile="D:\Kelvo\Builds\ferrow-isle\game.exe" onClose={nothing} />
        </Shown>
      </Section>
      <Section title="The build">
        <Shown>
          <RenameFolderDialog folderName="ferrow-isle" {...question} />
        </Shown>
        <Shown>
          <DeleteBuildDialog {...question} />
        </Shown>
        <Shown>
          <DeleteBuildErrorDialog code={1000105416} onClose={nothing} />
        </Shown>
      </Section>
    </>
  )
}
