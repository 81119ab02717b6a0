/*
 * Checks which of a crash's three stacks is chosen for an engine and how a stack is turned into
 * text for copying.
 */
import { expect, test } from 'vitest'

import { chooseCallstack, writeCallstack } from './callstack.ts'

const frame = (name: string, location = 'a.cpp') => ({
  function: name,
  location,
  line_number: 42,
  module: '',
  is_ignored: false,
})
/**
 * One frame per stack is enough, as the function name tells which stack was chosen.
 */
const [native, csharp, java] = [[frame('native')], [frame('csharp')], [frame('java')]]

// An empty native stack falls through to C# and then Java for Unity alone; for Unreal it stays
// empty. The engine ` Unity ` proves that spaces and capitals are ignored.
test.each([
  { engine: 'unrealengine', stacks: [native, csharp, java], shown: { frames: native } },
  { engine: 'unrealengine', stacks: [[], csharp, java], shown: { frames: [] } },
  { engine: ' Unity ', stacks: [native, csharp, java], shown: { frames: native, kind: 'Native' } },
  { engine: 'unity', stacks: [[], csharp, java], shown: { frames: csharp, kind: 'Unity C#' } },
  { engine: 'unity', stacks: [[], [], java], shown: { frames: java, kind: 'Java' } },
  { engine: 'unity', stacks: [[], null, undefined], shown: { frames: [], kind: 'Java' } },
])(
  'a crash of $engine shows the stack of kind $shown.kind',
  ({ engine, stacks: [own, ofScripts, ofPhone], shown }) => {
    // Since some rows hold null, the type of `own` allows it too, hence the `!`.
    const event = {
      engine_name: engine,
      callstacks: own!,
      unity_csharp_callstacks: ofScripts,
      unity_java_callstacks: ofPhone,
    }
    expect(chooseCallstack(event)).toEqual(shown)
  },
)

test('a copied callstack contains file names without their folders', () => {
  // The last two frames lack a file or a function, so their lines must have no separating space.
  const frames = [
    frame('Tick', 'C:\\src\\game\\Main.cpp'),
    frame('main', 'src/Main.cpp'),
    frame('start', ''),
    frame('', 'src/Lamp.cpp'),
  ]
  expect(writeCallstack(frames)).toBe('Tick Main.cpp:42\nmain Main.cpp:42\nstart:42\nLamp.cpp:42\n')
})
