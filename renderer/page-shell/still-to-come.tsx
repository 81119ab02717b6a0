import { EmptyDataIcon } from '../icons/app/app-icons.ts'
import { ErrorNoDataPage } from '../widgets/app/error-content.tsx'

/** In place of a page that is not built yet. */
export const StillToCome = () => (
  <ErrorNoDataPage errorImage={<EmptyDataIcon />} errorTitle="This page is still to come." />
)
