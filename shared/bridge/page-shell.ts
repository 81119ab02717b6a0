/**
 * The page's access to the desktop shell, available as `window.hubShell`. It is the same for every shell that can show
 * the window.
 */
export interface PageShell {
  /** Calls an endpoint of the main process. `name` is the full wire name. */
  invoke(name: string, value: unknown): Promise<unknown>
  /** Reads a value that the main process set when it started. Blocks the page. */
  readSync(name: string): unknown
  send(name: string, value: unknown): void
  on(name: string, listener: (value: unknown) => void): () => void
  /** The path on disk of a file or folder that was dropped or picked. */
  pathForFile(file: unknown): Promise<string>
}
