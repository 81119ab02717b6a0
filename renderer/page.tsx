import './styles/base.css'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'

import { AppVarsContext, unsafeConsumeAppVars } from './foundation/bridge/app-vars.ts'
import { App } from './page-shell/app.tsx'

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <AppVarsContext value={unsafeConsumeAppVars()}>
      <App />
    </AppVarsContext>
  </StrictMode>,
)
