/** Forty causes of crashes in the large game, with their call stacks. */
import type { CrashCallstack } from '../../../shared/api/crash-events/records.ts'

/**
 * One entry of the list below in parsed form. The stack is not stored: stackOf builds it from top
 * and area.
 */
export interface Cause {
  message: string
  /**
   * A single word, because the facts of an entry are split at spaces.
   */
  type: string
  /** The function that failed, with file and line. */
  top: string
  /** The part of the game that called it. */
  area: keyof typeof areas
  /**
   * How often the crash occurs, taken from the number at the start of the entry.
   */
  times: number
  /** The kind of build in which the crash happens. By default, a packaged build of the studio. */
  from?: 'live' | 'editor' | 'server' | 'ps5' | 'unity'
}

/** The stack frames between the failing function and the game loop. */
const areas = {
  streaming: [
    'World::Streaming::Commit Source/World/Streaming.cpp:702',
    'World::Streaming::Pump Source/World/Streaming.cpp:655',
  ],
  light: [
    'Light::System::OnCellStreamed Source/Light/System.cpp:188',
    'Core::Signal::Emit Source/Core/Signal.h:74',
  ],
  physics: [
    'Physics::Solver::Step Source/Physics/Solver.cpp:341',
    'Physics::World::Simulate Source/Physics/World.cpp:92',
  ],
  graphics: [
    'Graphics::Frame::Submit Source/Graphics/Frame.cpp:511',
    'Graphics::Renderer::Draw Source/Graphics/Renderer.cpp:1330',
  ],
  audio: [
    'Audio::Mixer::Flush Source/Audio/Mixer.cpp:508',
    'Audio::Device::Callback Source/Audio/Device.cpp:77',
  ],
  network: ['Net::Relay::Receive Source/Net/Relay.cpp:902', 'Net::Session::Poll Source/Net/Session.cpp:118'],
  saves: ['Save::Slot::Write Source/Save/Slot.cpp:211', 'Save::Manager::AutoSave Source/Save/Manager.cpp:64'],
  quests: ['Quest::Graph::Advance Source/Quest/Graph.cpp:77', 'Quest::Log::Tick Source/Quest/Log.cpp:40'],
  interface: [
    'Interface::Screen::Layout Source/Interface/Screen.cpp:263',
    'Interface::Stack::Update Source/Interface/Stack.cpp:35',
  ],
  editor: [
    'Editor::Viewport::Redraw Source/Editor/Viewport.cpp:419',
    'Editor::Application::Idle Source/Editor/Application.cpp:88',
  ],
}

/**
 * The outermost frames of the game itself, from the inside to the outside. They follow the frames
 * of the area in each stack that stackOf builds.
 */
const loop = [
  'World::Scene::Tick Source/World/Scene.cpp:1490',
  'Game::Session::Frame Source/Game/Session.cpp:264',
  'Game::Loop::Run Source/Game/Loop.cpp:87',
  'main Source/Game/Main.cpp:12',
]
/** These frames are marked as ignored, because they never contain the cause. */
const system = ['BaseThreadInitThunk kernel32.dll:0', 'RtlUserThreadStart ntdll.dll:0']

/**
 * Turns a line of text into a stack frame. Texts keep the form "function location:line", and the
 * module is given separately because the text does not always contain it.
 */
function frame(text: string, module: string, isIgnored = false): CrashCallstack {
  const [, name = '', location = '', line = '0'] = /^(.+) (\S+):(\d+)$/.exec(text) ?? []
  return { function: name, location, line_number: Number(line), module, is_ignored: isIgnored }
}

/**
 * Puts the failing function first and goes outwards: one frame for it, two for the area, four for
 * the loop and two for the system, nine in all. The system frames take their module from the text
 * itself: splitting "BaseThreadInitThunk kernel32.dll:0" at spaces and colons leaves kernel32.dll
 * in second place. A function name with colons would break that, so those names must stay plain.
 */
export const stackOf = ({ top, area }: Cause): CrashCallstack[] => [
  ...[top, ...areas[area], ...loop].map((text) => frame(text, 'Harbor Lights.exe')),
  ...system.map((text) => frame(text, text.split(/[ :]/)[1]!, true)),
]

/**
 * Finished stacks, one for C# and one for Java, which do not pass through stackOf. They have no
 * frames of an area, the loop or the system, and none of their frames is ignored.
 */
export const unityStacks = {
  csharp: [
    'Harbor.Pocket.FerryController.Dock Assets/Scripts/FerryController.cs:142',
    'Harbor.Pocket.FerryController.Update Assets/Scripts/FerryController.cs:58',
  ].map((text) => frame(text, 'Assembly-CSharp.dll')),
  java: [
    'com.example.harbor.PlayerActivity.onResume PlayerActivity.java:61',
    'android.app.Activity.performResume Activity.java:8531',
  ].map((text) => frame(text, 'classes.dex')),
}

/** Each entry: number of crashes, type, area (and kind of build), function, file and line; then the message. */
const list = `
74 Assert physics Physics::Hulls::Resolve Source/Physics/Hulls.cpp:418
   Assertion failed: hullIndex < hulls.size(), hull released while its island was awake
63 Crash light Light::Meshes::Acquire Source/Light/Meshes.cpp:96
   Access violation reading 0x00000018, lantern mesh missing while its light was still on
48 Crash saves/live Save::File::Open Source/Save/File.cpp:211
   Save file locked by another process
41 GPUCrash graphics/live Graphics::Device::Present Source/Graphics/Device.cpp:1330
   GPU device removed while drawing water, reason 0x887A0006
37 Crash streaming Core::Arena::Grow Source/Core/Arena.cpp:154
   Out of memory allocating 256 MB for the texture pool
31 Assert quests Quest::Graph::Validate Source/Quest/Graph.cpp:77
   Quest graph night_ferry has a cycle at node 41
28 Ensure interface Input::Sofa::Assign Source/Input/Sofa.cpp:63
   Ensure failed: playerIndex < maxSofaPlayers
24 Stall audio/live Audio::Mixer::Wait Source/Audio/Mixer.cpp:522
   Main thread stalled for 30.0 s while the mixer was flushing
22 Crash network/server Net::Relay::OnPeerLost Source/Net/Relay.cpp:915
   Unhandled exception in the crash handler of the dedicated server
21 Crash physics Physics::Rope::Pull Source/Physics/Rope.cpp:129
   Access violation writing 0x00000000 in the rope solver
19 Crash interface/unity il2cpp::vm::Exception::Raise il2cpp/Exception.cpp:210
   NullReferenceException: the ferry has no dock
18 Assert streaming World::Cell::Release Source/World/Cell.cpp:88
   Assertion failed: cell.refCount == 0
17 AbnormalShutdown editor/editor Editor::Bake::Wait Source/Editor/Bake.cpp:301
   Editor closed while the lightmap was being baked
15 Crash editor/editor Editor::Undo::Apply Source/Editor/Undo.cpp:144
   Undo of a deleted pier points to freed memory
14 GPUCrash graphics/ps5 Graphics::Shaders::Load Source/Graphics/Shaders.cpp:812
   Shader "wet_planks" does not compile for this console
13 Ensure interface Interface::Subtitles::Wrap Source/Interface/Subtitles.cpp:52
   Ensure failed: subtitle has more than two lines
13 Assert quests Quest::Timetable::Parse Source/Quest/Timetable.cpp:33
   Timetable ends before it begins
12 Crash physics Physics::Flock::Find Source/Physics/Flock.cpp:71
   Stack overflow while gulls look for their flock
12 Ensure network/server Net::Packet::Read Source/Net/Packet.cpp:204
   Peer sent 4097 passengers, at most 4096 are allowed
11 Crash streaming World::Tides::At Source/World/Tides.cpp:29
   Division by zero in the tide table
11 GPUCrash graphics Graphics::SwapChain::Resize Source/Graphics/SwapChain.cpp:166
   Swap chain is out of date after the window was moved
10 Ensure audio Audio::Voices::Play Source/Audio/Voices.cpp:95
   Voice bank "harbor_master" is missing line 212
10 Assert saves/live Save::Cloud::Merge Source/Save/Cloud.cpp:140
   Cloud save is newer than the game
 9 Assert physics Physics::Crane::Follow Source/Physics/Crane.cpp:58
   Crane has lost its rail
 9 Crash interface Interface::Map::Remove Source/Interface/Map.cpp:117
   Access violation reading 0xFFFFFFFF, the map marker was removed twice
 8 Stall saves Core::Lock::Acquire Source/Core/Lock.cpp:41
   Deadlock between the streaming thread and the save thread
 8 Ensure light Light::Fog::Fit Source/Light/Fog.cpp:23
   Fog volume has no size
 8 Assert network/ps5 Net::Trophies::Unlock Source/Net/Trophies.cpp:66
   Trophy unlocked before the player has signed in
 7 GPUCrash light Light::Shadows::Resize Source/Light/Shadows.cpp:188
   Out of video memory trying to allocate a shadow atlas
 7 Crash editor/editor Editor::Assets::Open Source/Editor/Assets.cpp:230
   Asset "old_town/stairs_07" was saved by a newer editor
 6 Ensure audio Audio::Score::Next Source/Audio/Score.cpp:82
   Music does not know what follows bar 64
 6 AbnormalShutdown graphics/unity UnityPlayer::Resume UnityPlayer/Player.cpp:90
   The phone took the graphics away while the game was asleep
 6 Assert streaming World::Pier::Dock Source/World/Pier.cpp:102
   Two ships have docked at one pier
 5 Assert physics Physics::Cargo::Weigh Source/Physics/Cargo.cpp:47
   Container holds itself
 5 Crash graphics Core::Heap::Check Source/Core/Heap.cpp:19
   Heap corruption after the photo mode was left
 4 Ensure interface Interface::Texts::Plural Source/Interface/Texts.cpp:71
   Language "pt-BR" has 3 plural forms, the text has 2
 4 AbnormalShutdown network/server Net::Server::Close Source/Net/Server.cpp:310
   Server ended with 12 players on board
 3 Ensure streaming World::Replay::Compare Source/World/Replay.cpp:155
   Replay of the storm differs at frame 8112
 2 Assert quests Quest::Actor::Walk Source/Quest/Actor.cpp:204
   Lighthouse keeper walked out of the world
 1 Crash saves Core::Object::Destroy Source/Core/Object.cpp:12
   Pure virtual call while the game was ending
`

/**
 * Splits the text only at line breaks that are not followed by three spaces. A message is indented
 * by three, so it stays with the facts above it, while a count below ten is indented by one and
 * still begins a new entry. The trim removes the line breaks at both ends, which would otherwise
 * give empty entries or lines. Keep both indentations when you add a cause.
 */
export const causes: Cause[] = list
  .trim()
  .split(/\n(?! {3})/)
  .map((entry) => {
    // An entry has exactly two lines that count. A message continued on a third line would lose
    // that part.
    const [facts = '', message = ''] = entry.split('\n')
    // The inner trim matters for counts below ten: without it, the space in front of " 8 Assert
    // network/ps5" would give an empty first word and shift all the others. The words after the
    // place are the function and its location, which are joined again for frame to take apart.
    const [times, type = '', place = '', ...top] = facts.trim().split(' ')
    // The part after the slash is optional: "network/ps5" gives the area network and the build
    // ps5, while "physics" leaves from undefined. The cast checks nothing, so a misspelt area
    // compiles and throws only when stackOf spreads its frames.
    const [area, from] = place.split('/') as [Cause['area'], Cause['from']]
    // The key from is left out when there is none, so a cause without it means a packaged build of
    // the studio.
    return {
      message: message.trim(),
      type,
      area,
      top: top.join(' '),
      times: Number(times),
      ...(from && { from }),
    }
  })
