/** What the maker's tool tells by the code with which it ends, beside that of a refused session. */
export const ToolExit = {
  BUILD_DAMAGED: 2,
  /** Only while it stages a build. */
  PATH_TOO_LONG: 5,
  /** It has staged nothing in the folder. */
  NOT_STAGED: 15,
  ALSO_STAGED: 21,
  /** What its cache holds of the build is no good. */
  MUST_DOWNLOAD_AGAIN: 23,
} as const
