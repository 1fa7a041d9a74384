import { expect, test } from 'vitest'
import { pictureHeader } from './picture-header'

const FRAME = '\xff\xc0\0\x11\x08\0\x1e\0\x28\x03\0\0'
const NOTES = 'Exif\0\0II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0\x08\0\0\0'
const PHOTO = { kind: 'jpeg', size: { width: 40, height: 30 }, isTurned: false }
const WEBP = 'RIFF\0\0\0\0WEBP'

test.for([
  ['a photo', `\xff\xd8\xff\xe0\0\x04\x01\x02${FRAME}`, PHOTO],
  ['a photo with bytes between its segments', `\xff\xd8\xff\xe0\0\x04\x01\x02\0\xff\xff${FRAME}`, PHOTO],
  ['a photo behind a frame that no decoder reads', `\xff\xd8\xff\xc5\0\x07\x08\0\x01\0\x01${FRAME}`, PHOTO],
  [
    'a turned photo',
    `\xff\xd8\xff\xe1\0${String.fromCharCode(NOTES.length + 2)}${NOTES}${FRAME}`,
    { ...PHOTO, isTurned: true },
  ],
  ['a photo that is cut off', '\xff\xd8\xff\xe0\0\x04\x01\x02\0\0\0\0', { kind: 'jpeg', isTurned: false }],
  ['a PNG that is cut off', '\x89PNG\r\n\x1a\n', { kind: 'png', isTurned: false }],
  ['a GIF', 'GIF89a\x05\0\x06\x01', { kind: 'gif', size: { width: 5, height: 262 }, isTurned: false }],
  [
    'an extended WebP',
    `${WEBP}VP8X\x0a\0\0\0\0\0\0\0\x27\x01\0\x1d\0\0`,
    { kind: 'webp', size: { width: 296, height: 30 }, isTurned: false },
  ],
  ['an AVIF', '\0\0\0\x1cftypavif', { kind: 'avif', isTurned: false }],
  ['a sound', 'RIFF\0\0\0\0WAVE', undefined],
  ['a drawing', '<svg width="1" height="1"/>', undefined],
  ['nothing', '', undefined],
] as const)('the header of %s', ([, file, header]) => {
  expect(pictureHeader(Buffer.from(file, 'latin1'))).toEqual(header)
})
