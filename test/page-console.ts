/**
 * Runs before every test file of the page. The page's window writes to Node's own console. This redirects it to the
 * test runner's console, which hides the output of tests that pass.
 */
import nodeConsole from 'node:console'

if (nodeConsole !== console) nodeConsole.error = (...words: unknown[]) => console.error(...words)
