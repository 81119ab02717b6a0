/**
 * Offensive words by language, in lower case, because texts are lower-cased before the comparison. The lists are
 * short: a studio that lets strangers name things should replace them by published ones.
 */
const lists = {
  ar: [],
  cs: ['kurva', 'hovno', 'zmrd'],
  da: ['røvhul', 'lort'],
  de: ['arschloch', 'scheisse', 'scheiße', 'wichser'],
  en: [
    'arsehole',
    'asshole',
    'bastard',
    'bitch',
    'bullshit',
    'dickhead',
    'fuck',
    'shit',
    'son of a bitch',
    'wanker',
  ],
  eo: [],
  es: ['cabron', 'cabrón', 'gilipollas', 'hijo de puta', 'mierda'],
  fa: [],
  fi: ['paska', 'perkele', 'vittu'],
  fil: ['gago', 'putang ina'],
  fr: ['connard', 'enculé', 'merde', 'putain'],
  hi: [],
  hu: ['kurva', 'szar'],
  it: ['cazzo', 'merda', 'stronzo', 'vaffanculo'],
  ja: ['くそ', '死ね'],
  kab: [],
  ko: ['개새끼', '씨발'],
  nl: ['klootzak', 'lul'],
  no: ['drittsekk', 'faen'],
  pl: ['gówno', 'kurwa', 'skurwysyn'],
  pt: ['caralho', 'filho da puta', 'merda'],
  ru: ['говно', 'сука', 'хуй'],
  sv: ['fitta', 'skit'],
  th: [],
  tlh: [],
  tr: ['orospu', 'siktir'],
  zh: ['傻逼', '他妈的'],
} as const

export const badWordsByLanguage: ReadonlyMap<string, readonly string[]> = new Map(Object.entries(lists))
