import { expect, test } from 'vitest'
import { findNoticeTextFaults, plainNoticeText, plainNoticeTextPass } from '.'
import { CLEANED_TEXTS, UNTOUCHED_TEXTS } from './testing/cases'

test.for(CLEANED_TEXTS)('%j reads %j', ([raw, cleaned]) => {
  expect(plainNoticeText(raw)).toBe(cleaned)
})

test.for(UNTOUCHED_TEXTS)('%j stays', (text) => {
  expect(plainNoticeText(text)).toBe(text)
})

test('no text gives null', () => {
  expect(plainNoticeText(undefined)).toBeNull()
})

test('links can be kept while the rest is cleaned', () => {
  expect(plainNoticeText('bad_name at https://x.example/a_b', { links: 'keep' })).toBe(
    'bad name at https://x.example/a_b',
  )
})

test('one pass leaves what it lays bare', () => {
  expect(plainNoticeTextPass('See [a [bb] c] at www.x.example')).toBe('See [a bb c] at x.example')
})

test('each fault is found once, by its first rule', () => {
  const text = 'www.x.example/a_b /a/b_c job 3fa9c21d `a_b` aa.b_c c_d one-two-three 1 files row(s)'
  expect(findNoticeTextFaults(text).map(({ rule, match }) => `${rule} ${match}`)).toEqual([
    'raw_link www.x.example/a_b',
    'raw_link /a/b_c',
    'record_id 3fa9c21d',
    'code_name `a_b`',
    'code_name aa.b_c',
    'snake_case c_d',
    'code_name one-two-three',
    'broken_plural 1 files',
    'optional_plural 1 files row(s)',
  ])
})
