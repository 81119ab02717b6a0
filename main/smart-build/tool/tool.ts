/** The maker's command-line tool: all its commands, and what it says while it works. */
export { IOPriority, NimbrelCLISmartBuildBinding } from './binding.ts'
export type { BuildAccess, VerifyFailure } from './binding.ts'
export type { ExitCode, ToolJob } from './job.ts'
export { collectOutput, hideSecrets } from './output.ts'
export type { CollectedOutput } from './output.ts'
export { NimbrelCLIBindingHelper } from './uploads.ts'
export type { CommonUploadControl, NimbrelCLIBinding } from './uploads.ts'
