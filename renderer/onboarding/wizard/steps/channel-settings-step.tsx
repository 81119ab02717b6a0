import { t } from '../../../texts/texts.ts'
import { ChoiceTile, ChoiceTiles } from '../../../widgets/screen/screen.ts'
import type { Configuration } from '../../plan/setup-form.ts'
import { CardMultiSelect, CardTitle, SetupQuestion } from '../questions.tsx'
import styles from '../questions.module.css'
import type { StepProps } from './step-props.ts'

const configurations: Record<Configuration, () => string> = {
  DEBUG: () => t('setupGameWizard.channel.settings.whatConfigurationSupport.options.debug'),
  DEVELOPMENT: () => t('setupGameWizard.channel.settings.whatConfigurationSupport.options.development'),
  RELEASE: () => t('setupGameWizard.channel.settings.whatConfigurationSupport.options.release'),
  RETAIL: () => t('setupGameWizard.channel.settings.whatConfigurationSupport.options.retail'),
}

/** Either channels stand for platforms and tracks for configurations, or the other way round. */
const ways = () =>
  [
    {
      organiseChannelBy: 'BY_PLATFORM',
      organizeTrackBy: 'BY_CONFIGURATION',
      name: t('setupGameWizard.channel.settings.organizeChannels.options.byPlatform'),
      description: t('setupGameWizard.channel.settings.organizeChannels.options.byPlatform.description'),
      example: t('setupGameWizard.channel.settings.organizeChannels.options.byPlatform.example'),
    },
    {
      organiseChannelBy: 'BY_CONFIGURATION',
      organizeTrackBy: 'BY_PLATFORM',
      name: t('setupGameWizard.channel.settings.organizeChannels.options.byConfiguration'),
      description: t('setupGameWizard.channel.settings.organizeChannels.options.byConfiguration.description'),
      example: t('setupGameWizard.channel.settings.organizeChannels.options.byConfiguration.example'),
    },
  ] as const

export function ChannelSettingsStep({ state, setState }: StepProps) {
  const organizing = t('setupGameWizard.channel.settings.organizeChannels.title')
  return (
    <>
      <CardTitle title={t('setupGameWizard.channel.settings.title')} />
      <CardMultiSelect
        label={t('setupGameWizard.channel.settings.whatConfigurationSupport.title')}
        columns={4}
        options={(Object.keys(configurations) as Configuration[]).map((value) => ({
          value,
          label: configurations[value](),
        }))}
        selectedOptions={state.configurationSupport}
        onSelectOption={(configurationSupport) => setState({ configurationSupport })}
      />
      <SetupQuestion label={organizing}>
        <ChoiceTiles label={organizing} columns={2} isSingle>
          {ways().map(({ name, description, example, ...way }) => (
            <ChoiceTile
              key={name}
              hasMark
              isChosen={state.organiseChannelBy === way.organiseChannelBy}
              description={
                <>
                  <span className={styles.explained}>{description}</span>
                  <br />
                  {example}
                </>
              }
              onClick={() => setState(way)}
            >
              {name}
            </ChoiceTile>
          ))}
        </ChoiceTiles>
      </SetupQuestion>
    </>
  )
}
