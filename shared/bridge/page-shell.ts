/** What a page has of the desktop shell: `window.hubShell`, the same object whichever shell draws the window. */
export interface PageShell {
  /** Asks an endpoint of the main process; the name is the full wire name. */
  invoke(name: string, value: unknown): Promise<unknown>
  /** Reads a value that the main process fixed at its start. Blocks the page. */
  readSync(name: string): unknown
  send(name: string, value: unknown): void
  on(name: string, listener: (value: unknown) => void): () => void
  /** The real path of a dropped or picked file or folder. */
  pathForFile(file: unknown): Promise<string>
}
