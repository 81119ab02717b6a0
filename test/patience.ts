/**
 * How long a test waits for something to happen. This limit only ends tests that hang. With all tests at once on a
 * busy machine, everything takes ten times as long, so `npm test` sets a higher limit than a developer needs for a
 * single test.
 */
export const PATIENCE_MS = Number(process.env['TEST_PATIENCE_MS'] ?? 30_000)
