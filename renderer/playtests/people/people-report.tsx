import type { ReactNode } from 'react'

import { useQueryParams } from '../../page-shell/hooks/query-params.ts'
import { SearchBar, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import styles from './people.module.css'
import { PersonaFilter } from './persona-filter.tsx'
import { listPersonas, PlaytestQueryParams } from './personas.ts'
import { SolstenAlert } from './solsten-alert.tsx'
import type { Personas } from './use-personas.ts'

/** What the member looks for. It stands in the address, so that it is still there after a refresh. */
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
  /** Null until it is known. */
  title: string | null
  personas: Personas
  isLoading: boolean
  placeholder: string
  clickData?: string
  /** The table. */
  children: ReactNode
}

/** What the lists of players and of their feedback have in common. */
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
