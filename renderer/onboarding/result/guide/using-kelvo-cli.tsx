import clsx from 'clsx'
import { useState } from 'react'
import type { ReactNode } from 'react'

import { transformPlatformName } from '../../../foundation/vocabulary/constants.ts'
import { ChevronIcon } from '../../../icons/core/core-icons.ts'
import { RichText, t } from '../../../texts/texts.ts'
import { Spinner } from '../../../widgets/screen/screen.ts'
import type { Configuration } from '../../plan/setup-form.ts'
import { CommandCopier } from './command-copier.tsx'
import { buildLines, versionLine } from './commands.ts'
import type { Guided } from './commands.ts'
import styles from './guide.module.css'
import { useSDKCLILink } from './use-sdk-cli-link.ts'

interface UsingKelvoCLIProps {
  guided: Guided
  platformList: readonly string[]
  /** Empty if the names of builds do not contain them. */
  configurations: readonly Configuration[]
}

/** Explains how a studio uploads its first builds to the new tracks. Members run the commands themselves. */
export function UsingKelvoCLI({ guided, platformList, configurations }: UsingKelvoCLIProps) {
  return (
    <ol className={styles.guide}>
      <li>
        <Download />
      </li>
      <li>
        <h3>{t('onboarding.setupGameWizard.creatingGameConfiguration.usingKelvoCli.createAVersion')}</h3>
        <CommandCopier
          label={t('onboarding.setupGameWizard.creatingGameConfiguration.usingKelvoCli.runThisCommand')}
          line={versionLine(guided)}
        />
      </li>
      {platformList.map((platform) => (
        <li key={platform}>
          <h3>
            <RichText
              i18nKey="onboarding.setupGameWizard.creatingGameConfiguration.usingKelvoCli.registerPlatformNameBuild"
              values={{ platform: transformPlatformName(platform) }}
              components={{ 1: <span /> }}
            />
          </h3>
          {configurations.length === 0 ? (
            <BuildCommands lines={buildLines(guided, { platform })} />
          ) : (
            <div className={styles.configurations}>
              {configurations.map((configuration) => (
                <GuideAccordion
                  key={configuration}
                  title={configuration.charAt(0) + configuration.slice(1).toLowerCase()}
                >
                  <BuildCommands lines={buildLines(guided, { platform, configuration })} />
                </GuideAccordion>
              ))}
            </div>
          )}
        </li>
      ))}
    </ol>
  )
}

function Download() {
  const { sdkCLILink, isFetchingDownloadableSdkData } = useSDKCLILink()
  return (
    <div>
      {t('onboarding.setupGameWizard.creatingGameConfiguration.downloadKelvo')}{' '}
      {isFetchingDownloadableSdkData ? (
        <span className={styles.loading}>
          <Spinner size="sm" />
        </span>
      ) : (
        // Without an address there is no button.
        <a className={styles.link} href={sdkCLILink || undefined} target="_blank" rel="noreferrer">
          {t('onboarding.setupGameWizard.creatingGameConfiguration.downloadHere')}
        </a>
      )}
    </div>
  )
}

const BuildCommands = ({ lines }: { lines: ReturnType<typeof buildLines> }) => (
  <>
    <CommandCopier
      label={t('onboarding.setupGameWizard.creatingGameConfiguration.usingKelvoCli.registerBuild')}
      line={lines.register}
    />
    <CommandCopier
      label={t('onboarding.setupGameWizard.creatingGameConfiguration.usingKelvoCli.renameBuild')}
      line={lines.rename}
    />
    <CommandCopier
      label={t('onboarding.setupGameWizard.creatingGameConfiguration.usingKelvoCli.uploadBuild')}
      line={lines.upload}
    />
    <CommandCopier
      label={t('onboarding.setupGameWizard.creatingGameConfiguration.usingKelvoCli.assignToTrack')}
      line={lines.assign}
    />
  </>
)

function GuideAccordion({ title, children }: { title: string; children: ReactNode }) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <section className={clsx(styles.accordion, isOpen && styles.isOpen)}>
      <button
        type="button"
        aria-expanded={isOpen}
        className={styles.toggle}
        onClick={() => setIsOpen(!isOpen)}
      >
        <ChevronIcon iconDirection="right" size={14} useDefaultColor={false} className={styles.arrow} />
        {title}
      </button>
      {isOpen && children}
    </section>
  )
}
