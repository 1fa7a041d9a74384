/*
 * Checks `sheetBox` as a pure function, one place and its expected styles per row, covering the
 * five positions and two phone forms. The match is partial: styles that a row leaves out are not
 * checked.
 */
import { expect, test } from 'vitest'
import { sheetBox } from './sheet-box'

// In the second row, 2.5rem for the header plus 2rem for spacing "8" makes 4.5rem. In the third,
// "constructor" and "7" are unknown words and fall back to the defaults.
test.for([
  [
    { position: 'right', respectHeader: true },
    { top: '2.5rem', bottom: '0rem', right: '0rem', maxWidth: '28rem' },
  ],
  [
    { position: 'left', respectHeader: true, spacing: '8', width: 'xl' },
    { top: '4.5rem', left: '2rem', maxWidth: 'min(36rem, 100% - 4rem)' },
  ],
  [
    { position: 'right', width: 'constructor', spacing: '7' },
    { top: '0rem', maxWidth: '28rem' },
  ],
  [
    { position: 'bottom', respectHeader: true },
    { maxWidth: '100%', maxHeight: 'calc(50dvh - 2.5rem)', bottom: '0rem' },
  ],
  [
    { position: 'top', width: 'sm', height: 'xl' },
    { maxWidth: '24rem', height: '70dvh', top: '0rem' },
  ],
  [{ position: 'center' }, { maxHeight: '85dvh', height: 'fit-content', inset: '0rem 0 0' }],
  [
    { position: 'bottom', isMobile: true, respectHeader: true },
    { bottom: 0, maxHeight: '90dvh' },
  ],
  [
    { position: 'left', isMobile: true, respectHeader: true },
    { top: '2.5rem', bottom: 0, left: 0, right: 0 },
  ],
] as const)('%j', ([place, box]) => expect(sheetBox(place)).toMatchObject(box))
