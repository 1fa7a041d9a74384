/*
 * Checks both sides of comparing words without their case: which spellings meet, and which must
 * stay apart though they look alike.
 */
import { expect, test } from 'vitest'
import { byWord, distinctWords, ofWord, patternInAnyCase } from './any-case'

const NAMES = [
  ...['Işık Eczanesi', 'Irmak Diş', 'İzinli', 'Açık', 'Sınır', 'Sinir', 'Title'],
  ...['Nguyễn Thị Hồng'.normalize('NFD'), 'Οδυσσέας', 'ΑΘΗΝΑ', 'νόμος'],
]
/**
 * Each name is its own value, so a result shows which entry was found.
 */
const names = byWord(NAMES.map((name) => [name, name]))

test.for([
  ['IŞIK ECZANESİ', 'Işık Eczanesi'],
  ['ırmak diş', 'Irmak Diş'],
  ['izinli', 'İzinli'],
  ['AÇIK', 'Açık'],
  ['TITLE', 'Title'],
  ['Irmak\u00a0Diş', 'Irmak Diş'],
  ['sınır', 'Sınır'],
  ['sinir', 'Sinir'],
  ['acik', undefined],
  ['NGUYỄN THỊ HỒNG', 'Nguyễn Thị Hồng'.normalize('NFD')],
  ['ΟΔΥΣΣΕΑΣ', 'Οδυσσέας'],
  ['Αθήνα', 'ΑΘΗΝΑ'],
  ['νομός', undefined],
] as const)('%s names %s', ([written, name]) => expect(ofWord(names, written)).toBe(name))

test('words that differ in their case alone are one, and border and nerve are two', () => {
  // "SINIR" fits both words before it and is dropped. Put first, it would swallow both.
  const written = ['DAHİLİYE', 'Dahiliye', 'Sınır', 'Sinir', 'SINIR', 'open', 'OPEN']
  expect([...distinctWords(written)]).toEqual(['DAHİLİYE', 'Sınır', 'Sinir', 'open'])
  expect([...distinctWords(['ΑΘΗΝΑ', 'Αθήνα', 'νόμος', 'νομός'])]).toEqual(['ΑΘΗΝΑ', 'νόμος', 'νομός'])
})

test('a pattern finds letters whose accents are stored apart', () => {
  // Taken apart, "İ" is a plain "I" and a dot, for which the pattern leaves room.
  expect('NGUYỄN (IŞIK), İZMİR'.normalize('NFD')).toMatch(new RegExp(patternInAnyCase('nguyễn (ışık), izmir'), 'i'))
})

test('word processors and keyboards write the same name with other quotes', () => {
  const [curved, straight] = ['ТОВ «М’ята»', `ТОВ "М'ята"`]
  expect([...distinctWords([curved, straight])]).toEqual([curved])
  expect(ofWord(byWord([[curved, 1]]), straight)).toBe(1)
  expect(ofWord(byWord([[straight, 1]]), curved)).toBe(1)
  // Where a list has both, each stays itself.
  const both = byWord([curved, straight].map((name) => [name, name]))
  // `byWord` enters each name's own form first, so the plain form of the curved one can't take the
  // straight one's place.
  expect([curved, straight].map((name) => ofWord(both, name))).toEqual([curved, straight])
  expect(curved).toMatch(new RegExp(patternInAnyCase(straight), 'i'))
})
