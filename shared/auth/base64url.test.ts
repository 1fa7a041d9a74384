import { expect, test } from 'vitest'
import { base64UrlEncode, base64UrlToText } from './base64url'

test('bytes are written in the URL-safe alphabet, without padding', () => {
  expect(base64UrlEncode(Uint8Array.of(251, 255, 254, 1))).toBe('-__-AQ')
})

test.each([
  ['w6ZzaD8-Pj8', 'æsh?>>?'],
  ['YQ==', 'a'],
  ['77u_YQ', 'a'],
  ['Yf9i', 'a\uFFFDb'],
])('%s holds %s', (segment, text) => {
  expect(base64UrlToText(segment)).toBe(text)
})

test.each(['a b', 'a+b/', 'a', 'YQ=x'])('%s is not base64url', (segment) => {
  expect(() => base64UrlToText(segment)).toThrow()
})

test('a fatal read refuses bytes that are no UTF-8', () => {
  expect(() => base64UrlToText('Yf9i', { fatal: true })).toThrow()
})
