/*
 * Checks that words are matched whatever their case, with the dotted and dotless i of Turkish, and
 * that different words stay apart.
 */
import { expect, test } from 'vitest'
import { byWord, distinctWords, ofWord } from './any-case'

const NAMES = ['Işık Eczanesi', 'Irmak Diş', 'İzinli', 'Açık', 'Sınır', 'Sinir', 'Title']
const names = byWord(NAMES.map((name) => [name, name]))

test.for([
  ['IŞIK ECZANESİ', 'Işık Eczanesi'],
  ['ırmak diş', 'Irmak Diş'],
  ['izinli', 'İzinli'],
  ['AÇIK', 'Açık'],
  ['TITLE', 'Title'],
  ['sınır', 'Sınır'],
  ['sinir', 'Sinir'],
  ['acik', undefined],
] as const)('%s names %s', ([written, name]) => expect(ofWord(names, written)).toBe(name))

test('words that differ in their case alone are one, and border and nerve are two', () => {
  // "SINIR" could be either word in small letters; both are known by then, so it adds nothing.
  const written = ['DAHİLİYE', 'Dahiliye', 'Sınır', 'Sinir', 'SINIR', 'open', 'OPEN']
  expect([...distinctWords(written)]).toEqual(['DAHİLİYE', 'Sınır', 'Sinir', 'open'])
})
