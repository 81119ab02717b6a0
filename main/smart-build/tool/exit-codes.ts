/** The exit codes of the maker's tool, except for that of a rejected session. */
export const ToolExit = {
  BUILD_DAMAGED: 2,
  /** Only while staging a build. */
  PATH_TOO_LONG: 5,
  /** The tool has staged nothing in the folder. */
  NOT_STAGED: 15,
  ALSO_STAGED: 21,
  /** The build's files in the tool's cache are unusable. */
  MUST_DOWNLOAD_AGAIN: 23,
} as const
