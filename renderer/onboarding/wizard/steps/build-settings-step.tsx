import { t } from '../../../texts/texts.ts'
import { SortableList } from '../../../widgets/screen/screen.ts'
import type { Part, SetupGameOption } from '../../plan/setup-form.ts'
import { CardMultiSelect, CardTitle, SetupQuestion } from '../questions.tsx'
import styles from '../questions.module.css'
import type { StepProps } from './step-props.ts'

const labels: Record<Part, () => string> = {
  VERSION: () => t('setupGameWizard.build.settings.whatDetailsBuildName.options.version'),
  PLATFORM: () => t('setupGameWizard.build.settings.whatDetailsBuildName.options.platform'),
  CONFIGURATION: () => t('setupGameWizard.build.settings.whatDetailsBuildName.options.configuration'),
  DATE: () => t('setupGameWizard.build.settings.whatDetailsBuildName.options.date'),
}

export function BuildSettingsStep({ state, setState }: StepProps) {
  const { buildNameFormat, buildNamingConvention } = state
  const select = (selected: SetupGameOption<Part>[]) =>
    setState({ buildNameFormat: selected, buildNamingConvention: selected.map(({ value }) => value) })
  return (
    <>
      <CardTitle title={t('setupGameWizard.buildTellusHow.settings.title')} />
      <CardMultiSelect
        label={t('setupGameWizard.build.settings.whatDetailsBuildName.title')}
        columns={4}
        options={(Object.keys(labels) as Part[]).map((value) => ({ value, label: labels[value]() }))}
        selectedOptions={buildNameFormat}
        onSelectOption={select}
      />
      {buildNamingConvention.length > 0 && (
        <SetupQuestion label={t('setupGameWizard.build.settings.buildNamingConvention.title')}>
          <SortableList
            items={buildNamingConvention.map((id) => ({ id }))}
            onChange={(items) => setState({ buildNamingConvention: items.map(({ id }) => id) })}
            renderItem={({ id }) => (
              <SortableList.Item id={id}>
                <SortableList.DragHandle />
                {labels[id]()}
              </SortableList.Item>
            )}
          />
          <p className={styles.hint}>
            {t('setupGameWizard.build.settings.buildNamingConvention.description')}
          </p>
        </SetupQuestion>
      )}
    </>
  )
}
