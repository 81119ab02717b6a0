/** Named launch arguments that all members of a game share. */
import {
  createLaunchArgumentPreset,
  deleteLaunchArgumentPreset,
  updateLaunchArgumentPreset,
} from '../../../shared/api/config/operations.ts'
import { mutation, once } from '../../foundation/backend/backend.ts'

export const useCreateLaunchArgumentPreset = mutation(once(createLaunchArgumentPreset))
export const useUpdateLaunchArgument = mutation(once(updateLaunchArgumentPreset))
export const useDeleteLaunchArgumentPreset = mutation(once(deleteLaunchArgumentPreset))
