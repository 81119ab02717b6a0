export { is2xx, is4xx, is5xx, StatusCodes } from '../../../../shared/request/status-codes.ts'
