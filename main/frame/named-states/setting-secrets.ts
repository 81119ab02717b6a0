/**
 * The settings contain secrets: the headers, environment variables and arguments of members' MCP servers, and their
 * addresses, which often include a key. On disk these values are protected, while the rest stays readable JSON.
 */
import { isRecord } from '../../../shared/core/codec.ts'

type Change = (value: string) => Promise<string>

/** Finds the records and fields that hold a secret. Accepts any value. */
function findSecrets(setting: unknown): { holder: Record<string, unknown>; field: string }[] {
  const records = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : [])
  const servers = isRecord(setting) ? records(setting['mcpServers']) : []
  return servers.flatMap((server) => [
    { holder: server, field: 'envVars' },
    { holder: server, field: 'arguments' },
    { holder: server, field: 'serverUrl' },
    ...records(server['headers']).map((header) => ({ holder: header, field: 'value' })),
  ])
}

/** Applies `change` to each secret in the text of the settings. Returns a text without secrets as it is. */
export async function changeSettingSecrets(text: string, change: Change): Promise<string> {
  let setting: unknown
  try {
    setting = JSON.parse(text)
  } catch {
    return text
  }
  const secrets = findSecrets(setting).filter(({ holder, field }) => holder[field])
  for (const { holder, field } of secrets) {
    const value = holder[field]
    if (typeof value === 'string') holder[field] = await change(value)
  }
  return secrets.length > 0 ? JSON.stringify(setting) : text
}
