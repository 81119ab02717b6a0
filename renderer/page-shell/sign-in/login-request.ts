/** Builds the address of the studio's sign-in page, and recognises the link with its reply. */
import type { ClientCredentials } from '../../foundation/state/state.ts'

/** Proves that the code is exchanged by the same program that requested it (RFC 7636). */
export interface CodeChallenge {
  /** Sent as `state`. The reply contains it too. */
  id: string
  codeChallengeMethod: 'S256' | 'plain'
  codeVerifier: string
  codeChallenge: string
}

export interface AuthorizationCode {
  code: string
  clientId: string
}

const VERIFIER_BYTES = 43

const toBase64URL = (bytes: Uint8Array): string =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')

async function generateCodeChallenge(
  codeChallengeMethod: CodeChallenge['codeChallengeMethod'],
): Promise<CodeChallenge> {
  const codeVerifier = toBase64URL(crypto.getRandomValues(new Uint8Array(VERIFIER_BYTES)))
  const digest = () => crypto.subtle.digest('SHA-256', new TextEncoder().encode(codeVerifier))
  const codeChallenge =
    codeChallengeMethod === 'plain' ? codeVerifier : toBase64URL(new Uint8Array(await digest()))
  return { id: crypto.randomUUID(), codeChallengeMethod, codeVerifier, codeChallenge }
}

function getLoginUrl(
  { loginUrl, redirectUri, clientId, namespace }: ClientCredentials,
  { id, codeChallenge, codeChallengeMethod }: CodeChallenge,
): URL {
  const url = new URL(loginUrl)
  const query = {
    mode: 'authorization_code',
    ...(clientId && { client_id: clientId }),
    ...(namespace && { namespace }),
    redirect_uri: redirectUri.href,
    code_challenge: codeChallenge,
    state: id,
    code_challenge_method: codeChallengeMethod,
  }
  for (const [name, value] of Object.entries(query)) url.searchParams.append(name, value)
  return url
}

/** Returns null for links that aren't a reply to this request. */
function matchAuthorizationCodeURL(
  link: string,
  protocol: string,
  { id }: CodeChallenge,
  credentials: ClientCredentials,
): AuthorizationCode | null {
  const url = URL.parse(link)
  if (url?.protocol !== protocol || url.searchParams.get('state') !== id) return null
  const code = url.searchParams.get('code')
  const clientId = url.searchParams.get('clientId') || credentials.clientId
  return code && clientId ? { code, clientId } : null
}

export const LoginHelper = { generateCodeChallenge, getLoginUrl, matchAuthorizationCodeURL }
