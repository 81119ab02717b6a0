import path from 'node:path'

import type { FileSource } from '../world/builders.ts'

export const appxManifest = (name: string, version: string): string => `<?xml version="1.0" encoding="utf-8"?>
<Package xmlns="http://schemas.microsoft.com/appx/manifest/foundation/windows10">
  <Identity Name="${name}" Publisher="CN=Sample studio" Version="${version}" />
  <Properties>
    <DisplayName>${name}</DisplayName>
  </Properties>
  <Applications>
    <Application Id="Game" Executable="${name}.exe" />
  </Applications>
</Package>
`

/** The files of a build for a devkit. An Xbox package needs a manifest beside it, which identifies the app. */
export function packageFiles(file: string, bytes: number, version: string): Record<string, FileSource> {
  const { name, ext } = path.parse(file)
  const manifest = ext === '.xvc' && { 'appxmanifest.xml': appxManifest(name, `${version}.0`) }
  return { [file]: bytes, ...manifest }
}
