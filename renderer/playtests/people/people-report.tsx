import type { ReactNode } from 'react'

import { useQueryParams } from '../../page-shell/hooks/query-params.ts'
import { SearchBar, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import styles from './people.module.css'
import { PersonaFilter } from './persona-filter.tsx'
import { listPersonas, PlaytestQueryParams } from './personas.ts'
import { SolstenAlert } from './solsten-alert.tsx'
import type { Personas } from './use-personas.ts'

/** The search and the persona filter. They are kept in the address, so that they survive a reload. */
export function usePeopleQuery() {
  const { getSearchQueryStringValue: read, setQueryParam, updateQueryParam } = useQueryParams()
  return {
    persona: read(PlaytestQueryParams.persona),
    search: read(PlaytestQueryParams.search),
    change(name: keyof typeof PlaytestQueryParams, value: string): void {
      setQueryParam(name, value)
      updateQueryParam()
    },
  }
}

interface PeopleReportProps {
  gameId: string
  /** Null until the number of rows is known. */
  title: string | null
  personas: Personas
  isLoading: boolean
  placeholder: string
  clickData?: string
  /** The table below the heading and the filters. */
  children: ReactNode
}

/** The heading, search and persona filter that the lists of players and feedback share. */
export function PeopleReport(props: PeopleReportProps) {
  const { gameId, title, personas, isLoading, placeholder, clickData, children } = props
  const { solsten, profiles } = personas
  const { persona, search, change } = usePeopleQuery()
  return (
    <>
      <header className={styles.head}>
        <h2>{title ?? <ThreeDotsLoading />}</h2>
        {solsten.isOn && <SolstenAlert gameId={gameId} solsten={solsten} />}
        <div className={styles.filters}>
          {solsten.isOn && solsten.isCompanyKnown && (
            <PersonaFilter
              personas={listPersonas(profiles)}
              chosen={persona}
              disabled={isLoading || !solsten.isConnected || !solsten.hasGame}
              onChoose={(name) => change('persona', name)}
            />
          )}
          <SearchBar
            className={styles.search}
            value={search}
            placeholder={placeholder}
            disabled={isLoading}
            {...(clickData && { clickData })}
            onSubmit={(text) => change('search', text)}
          />
        </div>
      </header>
      {children}
    </>
  )
}
