// Runs one of the project's TypeScript scripts on any machine that has Node and npm: installs missing packages first,
// then starts the script with a Node that can run TypeScript. This file is plain JavaScript, because older versions of
// Node cannot.
import { execFileSync, spawn } from 'node:child_process'
import { existsSync, lstatSync, statSync } from 'node:fs'
import path from 'node:path'
import { fileURLToPath } from 'node:url'

const root = path.dirname(path.dirname(fileURLToPath(import.meta.url)))
const modules = path.join(root, 'node_modules')
const isWindows = process.platform === 'win32'

function isInstalled() {
  const stamp = path.join(modules, '.package-lock.json')
  return (
    existsSync(stamp) && statSync(stamp).mtimeMs >= statSync(path.join(root, 'package-lock.json')).mtimeMs
  )
}

if (!isInstalled()) {
  // `npm ci` empties the folder first. Behind a link, that would delete the packages of another checkout.
  if (lstatSync(modules, { throwIfNoEntry: false })?.isSymbolicLink()) {
    console.error(
      'node_modules is a link to packages that do not match this checkout. Remove the link first.',
    )
    process.exit(1)
  }
  console.log('Installing packages …')
  execFileSync(isWindows ? 'npm.cmd' : 'npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: isWindows,
  })
}

const ownNode = path.join(modules, '.bin', 'node')
const node = !isWindows && existsSync(ownNode) ? ownNode : process.execPath
const bin = path.join(modules, '.bin')
// Passed on to every process that the script starts, because older versions of Node run TypeScript only with this
// option.
const options = [
  '--disable-warning=ExperimentalWarning',
  '--experimental-strip-types',
  process.env.NODE_OPTIONS,
]
const child = spawn(node, process.argv.slice(2), {
  cwd: root,
  stdio: 'inherit',
  env: {
    ...process.env,
    NODE_OPTIONS: options.filter(Boolean).join(' '),
    PATH: bin + path.delimiter + process.env.PATH,
  },
})
// Signals to npm are meant for the script.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => child.kill(signal))
child.once('exit', (code) => process.exit(code ?? 1))
