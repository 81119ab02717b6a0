import { errorDecoder } from '../../shared/request/backend-error.ts'
import { ExtendedFetchErrorsHelper } from '../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../shared/request/failures.ts'
import { FailedState } from '../widgets/screen/screen.ts'

/** Shows the HTTP status, which support asks for. */
export function FailedAnswer({ error, onRefresh }: { error: ExtendedFetchErrors; onRefresh(): void }) {
  if (!ExtendedFetchErrorsHelper.isHTTPError(error)) {
    return <FailedState title="Unknown Error" onRefresh={onRefresh} />
  }
  const { code, detail } = error.load.data
  return <FailedState title={`Error ${code}`} message={errorDecoder(detail)} onRefresh={onRefresh} />
}
