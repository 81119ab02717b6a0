import { expect, test } from 'vitest'

import { PlaytestScript } from './playtest-script.ts'

const { tokenize, replaceVariables } = PlaytestScript

test.each([
  ['copy saves \\ \t\r\n  now\r\n\n  go  ', [['copy', 'saves', 'now'], ['go']]],
  [' \n\t\n', []],
  ['run "a b"c \'d "e"\' "" x"y z"', [['run', 'a bc', 'd "e"', '', 'xy z']]],
  ['C:\\Tools\\run.exe "C:\\My Games\\" \\n', [['C:\\Tools\\run.exe', 'C:\\My Games\\', '\\n']]],
  [
    'echo # a | b > c && $HOME `id` ${NAME} *',
    [['echo', '#', 'a', '|', 'b', '>', 'c', '&&', '$HOME', '`id`', '${NAME}', '*']],
  ],
  ['echo don\'t "stop', [['echo', "don't", '"stop']]],
])('%j is split into words, and no other character has a special meaning', (script, words) => {
  expect(tokenize(script).map(({ tokens }) => tokens)).toEqual(words)
})

test.each([
  ['--root=${ROOT}/Saved', ['--root=/games/My Game/Saved']],
  ['${ID}-${ID}', ['7-${ID}']],
  ['${UNKNOWN} ${toString}', ['${UNKNOWN}', '${toString}']],
  ['"${EMPTY}" ${ODD} ${${ID}}', ['', "$& $' ${ID}", '${7}']],
])('variables in %s are replaced with their exact values', (script, words) => {
  const variables = { ODD: "$& $' ${ID}", ROOT: '/games/My Game', ID: '7', EMPTY: '' }
  const [line] = replaceVariables(tokenize(script), variables)
  expect(line).toEqual({ tokens: words, original: script })
})
