import { useCallback, useState } from 'react'

import { useTask } from '../foundation/hooks/hooks.ts'
import { t } from '../texts/texts.ts'
import {
  BareCheckbox,
  Button,
  ButtonSize,
  ButtonVariant,
  CheckboxIndeterminate,
  EmptyState,
  FailedState,
  ScrollTable,
  TableHeader,
  TableRowSize,
} from '../widgets/screen/screen.ts'
import type { MyBuildsFilters } from './arrange-builds.ts'
import { TableBodyRow } from './build-row.tsx'
import { describeRow } from './my-build.ts'
import type { MyBuild } from './my-build.ts'
import styles from './my-builds.module.css'
import { useSmartErrors } from './use-smart-errors.ts'
import { useVerify } from './use-verify.ts'

interface TableSectionProps {
  /** All installed builds of the game. Null until they are known. */
  builds: readonly MyBuild[] | null
  /** The builds that match the filters, in their order. */
  visible: readonly MyBuild[]
  filters?: MyBuildsFilters
  /** False while the details of some builds are still missing. */
  isComplete: boolean
  /** Why some builds may be missing. */
  error: unknown
  onRefresh(): void
  isUninstalling: boolean
  onUninstall(builds: readonly MyBuild[], onDone?: () => void): void
}

const isSelectable = (my: MyBuild) => describeRow(my).isSelectable

export function TableSection(props: TableSectionProps) {
  const { builds, visible, error, onRefresh, isUninstalling, onUninstall } = props
  useSmartErrors(builds ?? [])
  const verify = useVerify()
  const [ids, setIds] = useState<ReadonlySet<string>>(new Set())
  const { isBusy: isVerifying, run } = useTask()
  const select = useCallback(
    (buildId: string) =>
      setIds((before) => {
        const next = new Set(before)
        if (!next.delete(buildId)) next.add(buildId)
        return next
      }),
    [],
  )
  const clear = () => setIds(new Set())
  /** Deselects only the removed builds: the member may have selected others in the meantime. */
  const leaveOut = (gone: readonly MyBuild[]) =>
    setIds((before) => new Set([...before].filter((id) => !gone.some(({ build }) => build.id === id))))
  // Builds that a filter hides stay selected, but the buttons act only on visible ones.
  const selected = (builds ?? []).filter(({ build }) => ids.has(build.id))
  const selectable = visible.filter(isSelectable)
  const atHand = selectable.filter(({ build }) => ids.has(build.id))

  async function verifyChosen() {
    clear()
    await Promise.all(atHand.map(verify))
  }
  const isBusy = isVerifying || isUninstalling || atHand.length === 0
  const areAllChosen = atHand.length > 0 && atHand.length === selectable.length
  const isEmpty = visible.length === 0
  return (
    <ScrollTable
      rowSize={TableRowSize.large}
      question={props.filters}
      isLoading={builds === null}
      isFetching={!props.isComplete}
      isTableDataExist={!isEmpty}
      errorMessage={
        isEmpty &&
        (builds?.length ? (
          <EmptyState title={t('AppComponent.noResultsFound')} />
        ) : error ? (
          <FailedState error={error} label={t('AppComponent.myBuildsPage.title')} onRefresh={onRefresh} />
        ) : (
          <EmptyState
            title={t('AppComponent.myBuild.noVersions')}
            message={t('AppComponent.myBuild.noChannels.description')}
          />
        ))
      }
      tableHead={() => (
        <tr>
          <TableHeader style={{ width: 40 }}>
            <BareCheckbox
              aria-label="All builds"
              disabled={selectable.length + selected.length === 0}
              value={selected.length > 0 && (areAllChosen || CheckboxIndeterminate)}
              onClick={() =>
                selected.length > 0 ? clear() : setIds(new Set(selectable.map(({ build }) => build.id)))
              }
            />
          </TableHeader>
          <TableHeader>
            {selected.length === 0 ? (
              t('AppComponent.myBuild.thead.build')
            ) : (
              <div className={styles.selection}>
                {`${selected.length} selected`}
                <Button
                  buttonVariant={ButtonVariant.secondary}
                  buttonSize={ButtonSize.small}
                  disabled={isBusy}
                  onClick={() => run(verifyChosen)}
                >
                  {t('InstallationView.verify')}
                </Button>
                <Button
                  buttonVariant={ButtonVariant.destructive}
                  buttonSize={ButtonSize.small}
                  disabled={isBusy}
                  onClick={() => onUninstall(atHand, () => leaveOut(atHand))}
                >
                  {t('InstallationView.uninstall')}
                </Button>
              </div>
            )}
          </TableHeader>
          <TableHeader className="isSecondary" style={{ width: 128 }}>
            {t('AppComponent.myBuild.thead.installedDate')}
          </TableHeader>
          <TableHeader className="isNumber" style={{ width: 104 }}>
            {t('AppComponent.myBuild.thead.fileSize')}
          </TableHeader>
          <TableHeader className={styles.actions} />
        </tr>
      )}
      tableContent={() =>
        visible.map((my) => (
          <TableBodyRow
            key={my.control.binding.controlId}
            my={my}
            isSelected={ids.has(my.build.id)}
            onSelectBuild={select}
            onUninstall={onUninstall}
          />
        ))
      }
    />
  )
}
