import { fetchCurrentUser } from '../../../shared/api/users/operations.ts'
import { hubTool } from './tool.ts'

export const GetCurrentUserToolDescription = hubTool({
  name: 'get_current_user',
  description: 'Get the current user',
  properties: {},
  required: [],
  run: ({ ask }) => ask(fetchCurrentUser, {}),
})
