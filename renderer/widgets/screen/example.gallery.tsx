/*
 * Puts together a whole page of builds from the shared screen widgets: title, filter bar, table
 * with checkboxes, and disk usage at the foot. The data is fixed, and the only state is the list
 * of chosen names, which the checkbox in the head and those in the rows both read and replace.
 * Each row passes its build on to `BuildCells`, which picks progress or buttons for the last cell.
 */
import { useState } from 'react'
import { MemoryRouter } from 'react-router'

import { MonitorOutlineIcon } from '../../icons/core/core-icons.ts'
import {
  BareCheckbox,
  Button,
  CheckboxIndeterminate,
  DiskBar,
  DropdownItem,
  DropdownMenu,
  FilterBar,
  InfoTooltipIcon,
  Note,
  PageBody,
  PageTitle,
  Progress,
  RowActions,
  ScrollTable,
  SearchBar,
  TableCell,
  TableHeader,
  TruncatedTextTooltip,
  TwoLines,
} from './screen.ts'

/**
 * The rows differ on purpose, to show each state of the last cell: ready, in progress and broken.
 * Names must be unique, because they serve as row keys and as the record of what is chosen.
 */
const builds = [
  { name: 'harbour-4821-art', version: '0.14.2', day: '11 Jan 2027', time: '09:02:14', size: '44.6 GB' },
  { name: 'harbour-4821-development', version: '0.14.2', day: '-', size: '41.8 GB', progress: 0.63 },
  {
    name: 'harbour-4795-cinematic',
    version: '0.14.1',
    day: '08 Jan 2027',
    time: '21:40:52',
    size: '52.3 GB',
  },
  { name: 'harbour-4760-editor', version: '0.14.0', day: '05 Jan 2027', size: '61.2 GB', isBroken: true },
]
/**
 * TypeScript gives the properties that some rows lack, such as `progress`, an optional undefined
 * type, so `BuildCells` can destructure them from any row.
 */
type Build = (typeof builds)[number]

/**
 * `bytes` holds gigabytes here. That works because the bar uses the numbers only as flex-grow
 * factors, so just their ratio counts: with the free space they add up to 953, and 254 of that is
 * about 27% of the width.
 */
const disk = [
  { name: 'Builds', bytes: 254, text: '254 GB' },
  { name: 'Local cache', bytes: 86, text: '86.1 GB' },
  { name: 'Other', bytes: 372, text: '372 GB' },
]
/**
 * Kept apart from the other parts, because `DiskBar` recognises free space by comparing with this
 * very object.
 */
const free = { name: 'Free', bytes: 241, text: '241 GB' }
const nothing = () => {}

/** A complete page without any styles of its own. */
export default function ExamplePage() {
  return (
    <MemoryRouter>
      <TruncatedTextTooltip />
      <div id="example" style={{ display: 'flex', height: 660 }}>
        <MyBuilds />
      </div>
    </MemoryRouter>
  )
}

function MyBuilds() {
  // One of four builds is chosen at first, so the page opens with the head checkbox in its
  // indeterminate state.
  const [chosen, setChosen] = useState<readonly string[]>([builds[2]!.name])
  // Comparing lengths is enough while `chosen` holds only names from `builds`, each once. With 0
  // of 4 the head checkbox gets false, with 1 to 3 the indeterminate value, and with 4 true. A
  // click on it chooses all, unless all are chosen already.
  const isAllChosen = chosen.length === builds.length
  return (
    <PageBody foot={<DiskBar parts={disk} free={free} />}>
      <PageTitle
        title={
          <>
            My builds <InfoTooltipIcon tooltipId="my-builds" content="What is on this machine" />
          </>
        }
      />
      <FilterBar right={<SearchBar placeholder="Search" onSubmit={nothing} />}>
        <Button buttonVariant="secondary">Platform: All</Button>
      </FilterBar>
      <ScrollTable
        rowSize="large"
        tableHead={() => (
          <tr>
            <TableHeader style={{ width: 40 }}>
              <BareCheckbox
                aria-label="All builds"
                value={isAllChosen || (chosen.length > 0 && CheckboxIndeterminate)}
                onClick={() => setChosen(isAllChosen ? [] : builds.map(({ name }) => name))}
              />
            </TableHeader>
            <TableHeader>Name</TableHeader>
            <TableHeader className="isSecondary" style={{ width: 160 }}>
              Installed date
            </TableHeader>
            <TableHeader className="isNumber" style={{ width: 112 }}>
              File size
            </TableHeader>
            <TableHeader style={{ width: 300 }} />
          </tr>
        )}
        tableContent={() =>
          builds.map((build) => {
            const isChosen = chosen.includes(build.name)
            // Filtering makes a new array, as React needs to notice the change.
            const others = chosen.filter((name) => name !== build.name)
            return (
              <tr key={build.name} aria-selected={isChosen}>
                <TableCell>
                  <BareCheckbox
                    aria-label={build.name}
                    value={isChosen}
                    onClick={() => setChosen(isChosen ? others : [...chosen, build.name])}
                  />
                </TableCell>
                <BuildCells {...build} />
              </tr>
            )
          })
        }
      />
    </PageBody>
  )
}

/**
 * A progress of 0 counts as none here, so such a row would show the buttons instead of the bar.
 */
const BuildCells = ({ name, version, day, time, size, progress, isBroken }: Build) => (
  <>
    <TableCell>
      <TwoLines
        second={
          <>
            {version} / <MonitorOutlineIcon size={14} /> Windows
          </>
        }
      >
        {name}
      </TwoLines>
    </TableCell>
    <TableCell className="isSecondary">
      <TwoLines isValue second={time}>
        {day}
      </TwoLines>
    </TableCell>
    <TableCell className="isNumber">{size}</TableCell>
    <TableCell>
      {progress ? (
        <Progress percentage={progress} />
      ) : (
        <RowActions>
          {isBroken && <Note type="warning">Broken file</Note>}
          <Button buttonSize="small">{isBroken ? 'Repair' : 'Play'}</Button>
          <DropdownMenu items={<DropdownItem>Uninstall</DropdownItem>} />
        </RowActions>
      )}
    </TableCell>
  </>
)
