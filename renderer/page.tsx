import './styles/base.css'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'

import { AppVarsContext, unsafeConsumeAppVars } from './foundation/bridge/app-vars.ts'
import { Root } from './page-shell/root.tsx'
import { ThemeSwitchProvider } from './widgets/app/theme-switch.tsx'

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <AppVarsContext value={unsafeConsumeAppVars()}>
      <ThemeSwitchProvider>
        <Root />
      </ThemeSwitchProvider>
    </AppVarsContext>
  </StrictMode>,
)
