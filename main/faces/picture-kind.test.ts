/*
 * Checks which opening bytes `pictureKind` takes for a picture and which it turns down.
 */
import { expect, test } from 'vitest'
import { pictureKind } from './picture-kind'

test.each([
  ['\x89PNG\r\n\x1a\n', 'png'],
  ['RIFF\0\0\0\0WEBP', 'webp'],
  ['RIFF\0\0\0\0WAVE', null],
  ['\xff\xd8\xff', 'jpeg'],
  ['GIF89a', 'gif'],
  ['\xef\xbb\xbf <?xml version="1.0"?>\n<!-- a\n> b -->\n<!DOCTYPE svg>\n<SVG\n', 'svg'],
  ['<!-- a --><!-- b --><svg>', null],
  ['<svgs>', null],
  ['<!doctype html><html><svg>', null],
  [`${' '.repeat(2048)}<svg>`, null],
  ['', null],
])('%j is %s', (bytes, kind) => {
  // Latin-1 makes one byte of each character, so \x89 stays a single byte where UTF-8 would make
  // two.
  expect(pictureKind(Buffer.from(bytes, 'latin1'))).toBe(kind)
})
