/*
 * Declares the backend calls for API keys, game settings, launch-argument presets and the
 * namespace's settings file. Each call joins a method and path template to the codec of its reply,
 * and some add a function that builds the query or body. The templates nest, so `{namespace}` and
 * `{gameId}` become parameters of the operations built on them. Where the codec is `anything`, the
 * reply is not held to a record.
 */
import { anything } from '../../core/codec.ts'
import { operation, rest } from '../operation/operation.ts'
import type { ListRange } from '../operation/operation.ts'
import {
  ApiKeyCodec,
  ApiKeyListResponseCodec,
  GlobalGameConfigCodec,
  launchArgumentListResponseCodec,
  launchArgumentPresetCodec,
  NamespaceConfigHackCodec,
} from './records.ts'
import type { GlobalGameConfig, Permission } from './records.ts'

const NAMESPACE = 'config/namespaces/{namespace}'
/**
 * `as const` keeps the literal type of the joined path. Without it the constant would be a plain
 * `string`, and the placeholder names would be lost to the type checker.
 */
const KEYS = `${NAMESPACE}/apikeys` as const
const GAME = `${NAMESPACE}/games/{gameId}` as const
const PRESETS = `${GAME}/launch-presets` as const

/**
 * `gameId` is not part of the key paths, so it travels in the body, in the same camel case as in
 * `ApiKeyCodec`.
 */
export interface KeyToSave {
  gameId: string
  name: string
  permissions?: Permission[]
}

export const createApiKey = operation(`POST ${KEYS}`, ApiKeyCodec, { body: rest<KeyToSave>() })
export const fetchApiKeyList = operation(`GET ${KEYS}`, ApiKeyListResponseCodec, { query: rest<ListRange>() })
export const deleteApiKey = operation(`DELETE ${KEYS}/{apiKeyId}`, anything)
export const updateApiKey = operation(`PUT ${KEYS}/{apiKeyId}`, anything, { body: rest<KeyToSave>() })

export const fetchGameConfig = operation(`GET ${GAME}/configs`, GlobalGameConfigCodec)
/**
 * `Partial` lets a caller send just some settings, but the reply must still hold all required
 * fields of the record.
 */
export const createGameConfig = operation(`POST ${GAME}/configs`, GlobalGameConfigCodec, {
  body: rest<Partial<GlobalGameConfig>>(),
})

export const fetchLaunchArgumentList = operation(`GET ${PRESETS}`, launchArgumentListResponseCodec, {
  query: rest<ListRange>(),
})

export interface PresetChanges {
  name: string
  value: string
  platform_id: number
}

/** Fails with 409 when the game already has a preset of that name. */
export const createLaunchArgumentPreset = operation(`POST ${PRESETS}`, launchArgumentPresetCodec, {
  // The payload comes under its own `body` key and is sent as it is, so its `game_id` stays apart
  // from the `gameId` that fills the path.
  body: ({ body }: { body: PresetChanges & { game_id: string } }) => body,
})
export const updateLaunchArgumentPreset = operation(`PUT ${PRESETS}/{presetId}`, anything, {
  body: ({ body }: { body: PresetChanges }) => body,
})
export const deleteLaunchArgumentPreset = operation(`DELETE ${PRESETS}/{presetId}`, anything)

/** This file is on the content-delivery host. The headers keep caches on the way from returning an old copy. */
export const fetchNamespaceConfigHack = operation(`GET ${NAMESPACE}/config`, NamespaceConfigHackCodec, {
  base: 'cdnBaseURL',
  headers: 'token only',
  moreHeaders: { pragma: 'no-cache', 'cache-control': 'no-cache' },
})
