/**
 * How long a test waits for what must come. This only catches what hangs: with all tests at once on a busy machine
 * everything takes ten times as long, so `npm test` is more patient than a developer with a single test.
 */
export const PATIENCE_MS = Number(process.env['TEST_PATIENCE_MS'] ?? 30_000)
