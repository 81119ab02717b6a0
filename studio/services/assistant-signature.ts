import { createHmac } from 'node:crypto'

import { buildSettings } from '../../shared/build-settings.ts'
import { MAX_REQUEST_AGE_MS } from '../../shared/request/signing.ts'
import { errorCodes, refuse } from '../http/service.ts'
import type { Call } from '../http/service.ts'

const hmac = (key: string | Buffer, message: string) => createHmac('sha256', key).update(message)

/** The assistant's service accepts only requests that the hub has signed recently. */
export function requireSignature({ method, url, headers, body, world }: Call): void {
  const [time = '', nonce = ''] = [headers['x-kelvo-timestamp'], headers['x-kelvo-nonce']].map(String)
  const key = hmac(buildSettings.requestSigning.label, headers.authorization!.slice('Bearer '.length))
  const signed = [time, nonce, method, url, JSON.stringify(body)].join('\n')
  const isSigned = headers['x-kelvo-signature'] === hmac(key.digest(), signed).digest('hex')
  if (!isSigned || Math.abs(world.clock.now() - Number(time)) > MAX_REQUEST_AGE_MS) {
    refuse(401, errorCodes.unauthorized, 'the request is not signed')
  }
}
