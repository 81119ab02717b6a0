import { QueryClientProvider } from '@tanstack/react-query'
import { useState } from 'react'

import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { AppStateContext, WindowModeContext } from '../foundation/state/state.ts'
import { AppRoutes } from './app-routes.tsx'
import { GlobalProviders } from './global-providers.tsx'
import { queryClient } from './query-client.ts'
import { startPage } from './start-page.ts'

export function App() {
  const appVars = useAppVars()
  const [page] = useState(() => startPage(appVars))
  if (!page) return null
  return (
    <AppStateContext value={page.container}>
      <WindowModeContext value={page.windowModes}>
        <GlobalProviders>
          <QueryClientProvider client={queryClient}>
            <AppRoutes />
          </QueryClientProvider>
        </GlobalProviders>
      </WindowModeContext>
    </AppStateContext>
  )
}
