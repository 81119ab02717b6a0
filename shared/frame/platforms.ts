import { nameOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import type { NameOf } from '../core/enum.ts'

export const NodePlatforms = Enum(
  'aix',
  'android',
  'cygwin',
  'darwin',
  'freebsd',
  'linux',
  'netbsd',
  'openbsd',
  'sunos',
  'win32',
  'haiku',
)
export type NodePlatform = NameOf<typeof NodePlatforms>
export const NodePlatformsCodec = nameOf(NodePlatforms)

/** The command-line tool that uploads plain builds is not available for all systems on which the hub runs. */
export const canUploadPlainBuilds = ({ platform, arch }: { platform: NodePlatform; arch: string }): boolean =>
  platform === 'darwin' || (platform === 'win32' && arch === 'x64')

export const NodeArchs = Enum(
  'arm',
  'arm64',
  'ia32',
  'mips',
  'mipsel',
  'ppc',
  'ppc64',
  's390',
  's390x',
  'x32',
  'x64',
)
export const NodeArchsCodec = nameOf(NodeArchs)
