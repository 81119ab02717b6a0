import { expect, test } from 'vitest'

import { readStartOptions } from './options.ts'

test.each([
  [[], { hubArgs: [] }],
  [
    ['--backend', 'https://a.example', '--silent'],
    { backendUrl: 'https://a.example', hubArgs: ['--silent'] },
  ],
  [['--silent', '--backend=https://a.example'], { backendUrl: 'https://a.example', hubArgs: ['--silent'] }],
  [['--as', 'Ada Brandt'], { memberName: 'Ada Brandt', hubArgs: [] }],
  [['--platform=win32'], { platform: 'win32', hubArgs: [] }],
  [['--platform', 'windows'], 'needs "win32"'],
  [['--backend'], 'needs the address'],
  [['--backend='], 'needs the address'],
  [['--backend', '--silent'], 'needs the address'],
  [['--backend', 'a.example'], 'needs the address'],
  [['--as', 'Ada', '--backend=https://a.example'], 'not of a real one'],
])('npm start -- %j', (args, expected) => {
  const options = readStartOptions(args)
  if (options._tag === 'Left') expect(options.left).toContain(expected)
  else expect(options.right).toEqual(expected)
})
