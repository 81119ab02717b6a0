/** Runs the commands of the maker's command-line tool, and reads its output. */
export { IOPriority } from './binding.ts'
export type { BuildAccess } from './binding.ts'
export type { ExitCode, ToolJob } from './job.ts'
export { collectOutput, hideSecrets } from './output.ts'
export type { CollectedOutput } from './output.ts'
export { makeToolBindings } from './tool-bindings.ts'
export type { ToolBindings } from './tool-bindings.ts'
export type { CommonUploadControl } from './uploads.ts'
