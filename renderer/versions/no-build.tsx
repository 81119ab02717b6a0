import { t } from '../texts/texts.ts'
import { EmptyState } from '../widgets/screen/screen.ts'

export const NoBuildDetailData = () => (
  <EmptyState
    title={t('AppComponent.build.detail.noBuild')}
    message={t('AppComponent.build.detail.noBuildText')}
  />
)
