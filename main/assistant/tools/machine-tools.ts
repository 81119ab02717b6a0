/** Tools that describe the member's computer and the hub itself. */
import { installationDirectories } from '../../build-downloader/folders/folders.ts'
import { hubTool } from './tool.ts'

/** An empty drive has no size and counts as 0% used. */
const toPercentage = (used: number, size: number) => `${(size > 0 ? (used / size) * 100 : 0).toFixed(2)}%`

export const GetAllDiskUsageToolDescription = hubTool({
  name: 'get_all_disk_usage',
  description:
    'Get disk usage information for all available disks/drives on the system. Use this to check available storage space across all drives.',
  properties: {},
  required: [],
  async run({ hub }) {
    const disks = Object.values(await hub.use(installationDirectories).getAllDiskUsage())
    return disks.map(({ diskPath, free, size }) => ({
      diskPath,
      free,
      size,
      usedPercentage: toPercentage(size - free, size),
    }))
  },
})

export const GetCurrentAppVersionToolDescription = hubTool({
  name: 'get_app_version',
  description: 'Get the current version, and Product Name of Kelvo Hub',
  properties: {},
  required: [],
  run: ({ hub: { appVars } }) => ({
    version: appVars.vars.APP_VERSION,
    productName: appVars.vars.PRODUCT_NAME,
  }),
})
