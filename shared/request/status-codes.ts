export const StatusCodes = {
  INVALID_REQUEST: 400,
  UNAUTHORIZED: 401,
  ACCESS_FORBIDDEN: 403,
  NOT_FOUND: 404,
  TOO_MANY_REQUESTS: 429,
  INTERNAL_SERVER_ERROR: 500,
  NETWORK_CONNECT_TIMEOUT_ERROR: 599,
} as const

export const is2xx = (code: number): boolean => code >= 200 && code <= 299
export const is4xx = (code: number): boolean => code >= 400 && code <= 499
export const is5xx = (code: number): boolean => code >= 500 && code <= 599
