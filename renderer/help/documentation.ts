/*
 * Turns the addresses in the build settings into what the help menu shows. It is worked out once
 * at load.
 */
import { buildSettings } from '../../shared/build-settings.ts'

const { links } = buildSettings

/** An empty address means that this build has no such page. */
const all = [
  { title: 'Upload builds from a build server', address: links.buildServerGuide },
  { title: 'Collect a crash and read its report', address: links.crashGuide },
  { title: 'Record the last seconds before a crash', address: links.crashVideoGuide },
  { title: 'Report a problem while you play', address: links.issueGuide },
  { title: 'Set up a playtest that others can join', address: links.playtestGuide },
  { title: 'Set up a build channel', address: links.channelGuide },
]

/**
 * Order is kept from the list above. The menu uses each address as a key, so two entries should
 * not share one.
 */
export const DocumentationLinks = all.filter(({ address }) => address !== '')
/**
 * Not filtered here; the menu tests it before showing the entry.
 */
export const roadmapAddress = links.roadmap
export const supportAddress = buildSettings.support.email
