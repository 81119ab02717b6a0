/*
 * Checks the text lookup, the filling of placeholders, the parsing of tags and the rich text
 * component. Most cases read the real English table, so rewording one of those texts also means
 * changing the expected string here. The rich texts are rendered to static markup, which shows how
 * elements, values and escaping end up in the page. The last test covers wrong calls twice: the
 * type checker must reject them, and the lookup must still return a string.
 */
import type { ReactElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'

import { english } from './english.ts'
import { fillPlaceholders, findText } from './lookup.ts'
import { parseTags } from './tags.ts'
import type { TextPart } from './tags.ts'
import { RichText, t } from './texts.ts'

// The first cell completes the title, and the second is computed while the table is built, before
// its test runs. For a count of 0 the lookup asks for the `_plural` key, because only 1 and a
// missing count take the plain key, and the 0 then fills the placeholder. An empty text beats the
// default because `??` skips only null and undefined. `$&` survives because the values are
// inserted by a replacer function, whose result is not expanded.
test.each([
  ['prefers the table to the default', findText('common.cancel', { defaultValue: 'Stop' }), 'Cancel'],
  [
    'returns the default if the table has no text',
    t('crash.analyzeButton', { defaultValue: 'Analyze' }),
    'Analyze',
  ],
  ['uses the singular for one', t('hitchReporter.flightRecorder.summary', { count: 1 }), '1 FPS drop'],
  ['uses the plural for 0', t('hitchReporter.flightRecorder.summary', { count: 0 }), '0 FPS drops'],
  ['uses the plural for many', t('hitchReporter.flightRecorder.summary', { count: 3 }), '3 FPS drops'],
  [
    'returns an empty text instead of the default',
    findText('common.decodeResponseFailedMessage', { defaultValue: 'Unreadable' }),
    '',
  ],
  ['treats a dot in a key as a plain character', t('GameInstallation.PS4.'), 'Kill Process'],
  ['falls back to the key', findText('no.such.key'), 'no.such.key'],
  ['does not find inherited properties', findText('constructor', { defaultValue: 'Builder' }), 'Builder'],
  [
    'does not change or expand inserted values',
    t('AppComponent.channel.sidebarAssignAccess.title', { channelName: '"<b>$& {{name}}</b> &amp;"' }),
    'Assign Access to "<b>$& {{name}}</b> &amp;"',
  ],
])('the lookup %s', (_, text, expected) => {
  expect(text).toBe(expected)
})

// Blanks inside the braces are allowed. `{{other}}` has no value and becomes an empty string,
// which leaves the blank before the full stop.
test('only double braces are placeholders', () => {
  expect(fillPlaceholders('{name} {{name}} {{ name }} {{other}}.', { name: 'Comet' })).toBe(
    '{name} Comet Comet .',
  )
})

/**
 * A numbered tag is looked up by its path: `<1>` inside `<0>` is `0.1`, while `<1>` at the top is
 * `1`. Content in the tag replaces the children of the element, so "again" becomes "Try again.";
 * an empty tag keeps them, as with "?". A plain value such as 404 is shown only if the tag is
 * empty. Tags are parsed before values are filled in, so `<1>` in a value stays text and React
 * escapes it.
 */
const richTexts: { rule: string; text: ReactElement; html: string }[] = [
  {
    rule: 'gives a numbered tag its element',
    text: <RichText i18nKey="Comp.SelfUpdate.state.error" components={{ 2: <a href="#retry">again</a> }} />,
    html: 'Update failed. <a href="#retry">Try again.</a>',
  },
  {
    rule: 'shows tags without an element as plain text',
    text: (
      <RichText
        i18nKey="InsufficientDiskStorage.dialog.body.insufficientDisk"
        values={{ actionType: 'install', gameName: 'Comet' }}
        components={{ 5: <b /> }}
      />
    ),
    html: 'Cannot install Comet due to <b>insufficient disk space</b>. Free up some disk space and retry to continue.',
  },
  {
    rule: 'numbers the tags of each level from 0',
    text: (
      <RichText
        i18nKey="channelSettingDeleteAccess.info"
        values={{ removedAccessName: 'Ada', channelName: 'Nightly' }}
        components={{ 0: <p />, '0.1': <b />, '0.3': <i />, 1: <p /> }}
      />
    ),
    html:
      '<p>You are about to delete the access for <b>&quot;Ada&quot;</b> from <i>&quot;Nightly&quot;</i>.</p>' +
      '<p>Do you really want to revoke the access?</p>',
  },
  {
    rule: 'keeps the content of an element whose tag is empty',
    text: (
      <RichText
        i18nKey="AppComponent.gameInstallation.headBuildAssignedIsEmpty"
        components={{ 1: <br />, 3: <i>?</i> }}
      />
    ),
    html: 'Head build assigned to <br/> this track is empty<i>?</i>',
  },
  {
    rule: 'puts a plain value in place of an empty tag',
    text: <RichText i18nKey="setting.localCacheVerifier.error.FromHTTPError" components={{ 1: 404 }} />,
    html: 'Received 404 from the server',
  },
  {
    rule: 'breaks lines',
    text: <RichText i18nKey="AppComponent.overview.uploadStateModal.uploadFailed" />,
    html: 'Local Build upload failed.<br/>Please try again.',
  },
  {
    rule: 'shows markup in a value as characters',
    text: (
      <RichText
        i18nKey="AppComponent.deleteTrackDialog.description"
        values={{ trackName: '<1>x</1><br/>{{trackName}} &lt;' }}
        components={{ 3: <b /> }}
      />
    ),
    html:
      'You&#x27;re about to permanently delete the “<b>&lt;1&gt;x&lt;/1&gt;&lt;br/&gt;{{trackName}} &amp;lt;</b>” ' +
      'track from this channel. It will be removed for all channel subscribers and cannot be recovered.',
  },
]

test.each(richTexts)('a rich text $rule', ({ text, html }) => {
  expect(renderToStaticMarkup(text)).toBe(html)
})

// Writes the parsed tree back as text and compares it with the source. An unclosed `<1>a` would
// come back as `<1>a</1>`, and a stray closing tag would disappear, so both fail.
test('every tag of the table is closed', () => {
  const write = (parts: TextPart[]): string =>
    parts
      .map((part) => (typeof part === 'string' ? part : `<${part.name}>${write(part.parts)}</${part.name}>`))
      .join('')
  for (const text of Object.values(english)) {
    // The parser gives `<br/>` and `<br></br>` the same tree, so the source needs the long form
    // before the comparison. An entry without a text counts as empty.
    const withLongBreaks = (text ?? '').replace(/<(\w+)\/>/g, '<$1></$1>')
    expect(write(parseTags(text ?? ''))).toBe(withLongBreaks)
  }
})

// Each directive is itself a type error if the line below it compiles, so the type check guards
// the first half of this test and the run guards the second.
test('the compiler rejects unknown keys and missing values, and the page still shows a text', () => {
  const mistakes = [
    // @ts-expect-error the key is misspelt
    t('common.cancle'),
    // @ts-expect-error the key ends with a blank
    t('AppComponent.playtest.scheduledPlaytest.endTime.error'),
    // @ts-expect-error the table never holds this key, so a default is needed
    t('serviceError.unknown'),
    // @ts-expect-error the channel's name is missing
    t('AppComponent.channel.invite.title'),
    // @ts-expect-error the count chooses the plural
    t('AppComponent.discovery.totalMembers', { total: 3 }),
  ]
  // Unknown keys come back as they are, and a missing value leaves a gap, as in "Invite to ".
  // Without a count the plain key is used, even though `total` is 3.
  expect(mistakes).toEqual([
    'common.cancle',
    'AppComponent.playtest.scheduledPlaytest.endTime.error',
    'serviceError.unknown',
    'Invite to ',
    '3 subscriber(s)',
  ])
})
