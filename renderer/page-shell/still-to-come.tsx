import { EmptyDataIcon } from '../icons/app/app-icons.ts'
import { ErrorNoDataPage } from '../widgets/screen/screen.ts'

/** In place of a page that is not built yet. */
export const StillToCome = () => (
  <ErrorNoDataPage errorImage={<EmptyDataIcon />} errorTitle="This page is still to come." />
)
