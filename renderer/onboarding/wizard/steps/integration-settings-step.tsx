import { t } from '../../../texts/texts.ts'
import { ChoiceTile, ChoiceTiles } from '../../../widgets/screen/screen.ts'
import { CardTitle, SetupQuestion } from '../questions.tsx'
import type { StepProps } from './step-props.ts'

const sourceControls = () =>
  [
    ['PERFORCE', t('setupGameWizard.build.settings.whatIsYourSourceControl.options.perforce')],
    ['GIT', t('setupGameWizard.build.settings.whatIsYourSourceControl.options.git')],
    ['TEAMCITY', t('setupGameWizard.build.settings.whatIsYourSourceControl.options.teamCity')],
    ['SVN', t('setupGameWizard.build.settings.whatIsYourSourceControl.options.svn')],
  ] as const

export function IntegrationSettingsStep({ state, setState }: StepProps) {
  const question = t('setupGameWizard.build.settings.whatIsYourSourceControl.title')
  return (
    <>
      <CardTitle title={t('setupGameWizard.integration.settings.title')} />
      <SetupQuestion label={question}>
        <ChoiceTiles label={question} columns={4} isSingle>
          {sourceControls().map(([scms, name]) => (
            <ChoiceTile key={scms} hasMark isChosen={state.scms === scms} onClick={() => setState({ scms })}>
              {name}
            </ChoiceTile>
          ))}
        </ChoiceTiles>
      </SetupQuestion>
    </>
  )
}
