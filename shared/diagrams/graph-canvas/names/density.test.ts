/*
 * Checks how a graph's boxes are chosen to show, and how a name is then fitted into its chip. The
 * first table puts names, card and view through chooseDensityForView, giving a zoom for one row
 * and leaving it to be estimated for the others. The second takes the width from nameChipSize and
 * hands it to fitNameChip, so the two must agree on the space a name needs.
 */
import { expect, test } from 'vitest'
import { fitNameChip } from './chip-fit'
import { nameChipSize } from './chip-size'
import { chooseDensityForView } from './choose-density'

const CARD = { width: 240, height: 92 }
const VIEW = { width: 1000, height: 600 }
const SHORT = Array.from({ length: 9 }, () => 'Ada')
const LONG = 'The one who looks after all that nobody else looks after, '.repeat(4)

// With 300 boxes the estimated zoom is about 0.18, so 10 px on the screen take a font of about 56
// units. One line of 6 letters fits then, too little for the 12 of the name. Of ten names the one
// at index 9 counts, which is why a single long one turns the answer.
test.for([
  ['no names', [], VIEW, CARD, undefined, 'cards'],
  ['no room', ['Ada'], { width: 0, height: 600 }, CARD, undefined, 'cards'],
  ['a few short names', SHORT, VIEW, CARD, undefined, 'cards'],
  ['one very long name of ten', [...SHORT, LONG], VIEW, CARD, undefined, 'names'],
  ['cards too low for a line', ['Ada'], VIEW, { width: 240, height: 24 }, 0.5, 'names'],
  ['hundreds of boxes', Array.from({ length: 300 }, () => 'Ada Lovelace'), VIEW, CARD, undefined, 'names'],
] as const)('with %s boxes show as they can be read', ([, names, viewport, card, fitZoom, density]) => {
  expect(chooseDensityForView({ names, viewport, card, fitZoom })).toBe(density)
})

// Without end room, six letters make a chip of 60 + 20 = 80 units. The 35 letters of the last name
// would need 368 on one line, more than the 260 allowed, so its chip is 186 wide, reckoned for two
// lines.
test.for([
  ['Orders', 1, { lines: 1, raised: false, cut: false }],
  ['Orders', 0.4, { lines: 1, fontSize: 30, raised: true }],
  ['Customer orders that were sent back', 1, { lines: 2, raised: false }],
] as const)('%s in its chip at zoom %d', ([name, zoom, fit]) => {
  expect(fitNameChip(name, nameChipSize(name, 0).width, { zoom })).toMatchObject(fit)
})
