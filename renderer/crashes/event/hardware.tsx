import type { CrashEvent } from '../../../shared/api/crash-events/records.ts'
import type { PlaySession } from '../../../shared/api/play-sessions/records.ts'
import { extractTextBetweenDashes } from '../../../shared/text/framed-sections.ts'
import { cutLongText } from '../../foundation/helpers/helpers.ts'
import { PLATFORM } from '../../foundation/platforms/platforms.ts'
import { RichText, t } from '../../texts/texts.ts'
import { Property, PropertyList } from '../../widgets/screen/screen.ts'
import { LongText } from './long-text.tsx'
import { describeTabSource } from './tab-state.tsx'
import type { Source, TabState } from './tab-state.tsx'

const phones: readonly string[] = [PLATFORM.android, PLATFORM.iOS]

/**
 * If hardware reports are switched off, computers still send a report with only a "System" section, and phones send an
 * empty one.
 */
export function hasHardware(platform: string, report: string): boolean {
  if (phones.includes(platform)) return report !== ''
  return report === '' || extractTextBetweenDashes(report).some((title) => title !== 'system')
}

interface Sources {
  report: Source<string>
  /** Null if the game has not reported a session. */
  session: Source<PlaySession> | null
}

/** Released builds don't send a hardware report. For them, the data of the play session is shown. */
export function describeHardware(crash: CrashEvent, { report, session }: Sources): TabState {
  const label = t('hardwareInformationTab.data.label.hardwareInformation')
  if (!crash.is_live) {
    return describeTabSource(report, label, (text) =>
      hasHardware(crash.platform_name, text)
        ? { phase: 'ready', content: <LongText label={label}>{text}</LongText> }
        : {
            phase: 'lacking',
            reason: <RichText i18nKey="hardwareInformationTab.data.notAvailable" components={{ 1: <b /> }} />,
          },
    )
  }
  if (!session) {
    return { phase: 'lacking', reason: <RichText i18nKey="common.dataNotFoundMessage" values={{ label }} /> }
  }
  return describeTabSource(session, label, (known) => ({
    phase: 'ready',
    content: <SessionHardware session={known} />,
  }))
}

function SessionHardware({ session }: { session: PlaySession }) {
  const facts = [
    [t('sessionPageSidebar.item.title.osVersion'), session.operating_version],
    [t('sessionPageSidebar.item.title.systemArchitecture'), session.system_architecture],
    [t('sessionPageSidebar.item.title.cpu'), session.cpu],
    [t('sessionPageSidebar.item.title.gpu'), session.gpu],
    [t('sessionPageSidebar.item.title.gpuDriver'), session.gpu_driver],
    [t('sessionPageSidebar.item.title.memory'), session.memory],
    [t('sessionPageSidebar.item.title.renderer'), session.renderer],
    [t('sessionPageSidebar.item.title.country'), session.country],
  ] as const
  return (
    <PropertyList look="ruled">
      {facts.map(([name, value]) => (
        <Property key={name} name={name}>
          {value ? cutLongText(String(value)) : undefined}
        </Property>
      ))}
    </PropertyList>
  )
}
