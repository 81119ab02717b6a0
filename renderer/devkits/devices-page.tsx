import { generatePath, Outlet, useMatch, useNavigate, useParams } from 'react-router'

import { ConsoleManagerPath } from '../foundation/vocabulary/hub-routes.ts'
import { t } from '../texts/texts.ts'
import { InfoTooltipIcon, PageBody, PageTitle, TabHead, TabLink } from '../widgets/screen/screen.ts'
import styles from './devices-page.module.css'
import type { DevicesTab } from './platform.ts'
import { tabs } from './tabs.ts'

/** The devkits that this machine can use, with one tab for each platform. */
export const DevicesPage = () => (
  <PageBody>
    <PageTitle
      title={
        <>
          {t('AppComponent.consoleManager.title')}{' '}
          <InfoTooltipIcon
            tooltipId="devices-page"
            size={16}
            content={t('AppComponent.consoleManager.desc')}
          />
        </>
      }
      bottom={
        <TabHead>
          {tabs.map((tab) => (
            <PlatformTab key={tab.path} {...tab} />
          ))}
        </TabHead>
      }
    />
    <div role="tabpanel" className={styles.tab}>
      <Outlet />
    </div>
  </PageBody>
)

function PlatformTab({ label, path, clickData }: DevicesTab) {
  const address = ConsoleManagerPath.prefixed(path)
  const { gameId = '' } = useParams()
  const navigate = useNavigate()
  return (
    <TabLink
      tabId={path}
      text={label}
      isActive={useMatch(`${address}/*`) !== null}
      clickData={clickData}
      changeTab={() => void navigate(generatePath(address, { gameId }))}
    />
  )
}
