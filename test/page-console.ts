/**
 * Runs before every test file of the page. Its window writes to Node's own console, past the one that knows which test
 * has written what, and which is silent where the test has passed.
 */
import nodeConsole from 'node:console'

if (nodeConsole !== console) nodeConsole.error = (...words: unknown[]) => console.error(...words)
