import { isRecord, decodeJson, anything } from '../../../shared/core/codec.ts'
import type { FetchErrors } from '../../../shared/request/failures.ts'
import { is4xx } from '../../../shared/request/status-codes.ts'

/** What the member sees, and what the "Refresh" button does. Without `refresh` there is no button. */
export interface LoginErrorFace {
  title: string
  message?: string
  refresh?: 'start anew' | 'send again'
}

const EXPIRED = 'The login session has expired or is invalid. Please try logging in again.'

export function getErrorMessage(detail: string): string {
  const refusal = decodeJson(anything, detail)
  return isRecord(refusal) && refusal['error'] === 'invalid_grant' ? EXPIRED : detail
}

export function describeLoginError({ load }: FetchErrors): LoginErrorFace {
  const { detail = '' } = load.data
  switch (load.sign) {
    case 'FetchErrorWithResponse': {
      const title = `Error: ${load.data.code}`
      if (!is4xx(load.data.code)) return { title, message: detail }
      // A code can only be used once, so sending it again won't help.
      return { title, message: getErrorMessage(detail), refresh: 'start anew' }
    }
    case 'FetchErrorNetwork':
      return { title: 'Network Error', message: detail, refresh: 'send again' }
    case 'FetchErrorDecode':
      return { title: 'Invalid Data From Server', message: detail }
  }
}
