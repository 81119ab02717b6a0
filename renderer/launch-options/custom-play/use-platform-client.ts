import { fetchVantorGameClient, fetchVantorNamespaceClient } from '../../../shared/api/vantor/operations.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { fetchState, once, useAnswer } from '../../foundation/backend/backend.ts'
import type { GameKey, OfGame } from '../../foundation/backend/backend.ts'
import { UICustomizationHelper, useUICustomization } from '../../foundation/customization/customization.tsx'
import { t } from '../../texts/texts.ts'
import { isRefusedFor } from '../accounts/logins.ts'

const useClients = fetchState(async ({ gameId, ...ofNamespace }: OfGame) => {
  const [namespaceClient, gameClient] = await Promise.all([
    once(fetchVantorNamespaceClient)(ofNamespace),
    once(fetchVantorGameClient)({ ...ofNamespace, gameId }),
  ])
  return isLeft(namespaceClient) ? namespaceClient : gameClient
})

/**
 * Checks whether players can sign in to the game. For that, the studio and the game must be registered with the
 * platform.
 */
export function usePlatformClient(game: GameKey, isAsked: boolean) {
  const { data, error } = useAnswer(useClients(), isAsked ? game : null)
  const productLabel = UICustomizationHelper.getProductLabel(useUICustomization())
  if (data) return { state: 'there', reason: null } as const
  if (!error) return { state: isAsked ? 'asking' : 'missing', reason: null } as const
  const isNotSet = isRefusedFor(
    error.error,
    'GameClientNotFound',
    'NamespaceClientNotFound',
    'ClientErrorCannotAuthorize',
    'ClientErrorInvalidClientCreds',
  )
  return {
    state: 'missing',
    reason: isNotSet
      ? t('GameInstallation.CustomPlayDialog.UseTarvexAccount.Radio.clientNotSet', { productLabel })
      : t('GameInstallation.CustomPlayDialog.UseTarvexAccount.Radio.clientIndeterminable'),
  } as const
}
