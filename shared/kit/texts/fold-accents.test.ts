/*
 * Checks that `foldAccents` joins spellings which a search should treat alike, and keeps the marks
 * that make another word.
 */
import { expect, test } from 'vitest'
import { foldAccents } from './fold-accents'

// Thai "หมี่" loses its tone mark but keeps its vowel, so it stays apart from "หมู".
test.for([
  ['Łódź', 'lodz'],
  ['Ærø, Đakovo', 'aero, dakovo'],
  ['STRAẞE', 'strasse'],
  ['Œuvre in Iğdır', 'oeuvre in igdir'],
  ['São Paulo', 'sao paulo'],
  ['طلب ١٢٤٩٩، ٨٬٢٠٠٫٧٥', 'طلب 12499، 8,200.75'],
  ['\u200fمحـــمَّد إلى فاطمة', 'محمد الي فاطمه'],
  ['کریمی ۱۲', 'كريمي 12'],
  ['ΠΑΡΑΔΟΣ', 'παραδοσ'],
  ['Ελένης', 'ελενησ'],
  ['Рига ~ 東京', 'рига ~ 東京'],
  ['ТОВ «М’ята»', `тов "м'ята"`],
  ['かぎ、ﾎｳｼﾞ茶', 'かぎ、ホウジ茶'],
  ['หมู หมี่ น้ำ', 'หมู หมี นํา'],
  ['दिन दीन ज़मीन', 'दिन दीन जमीन'],
  ['שָׁלוֹם', 'שלום'],
] as const)('%s is searched as %s', ([text, folded]) => expect(foldAccents(text)).toBe(folded))
