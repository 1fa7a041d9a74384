/*
 * Checks the sections of the peek group, and additionally five opened surfaces of peek-surfaces,
 * each reached by hovering or pressing a button with the given label.
 */
import { checkSections, hover, press } from '../../testing/check-sections'

await checkSections(({ group }) => group === 'peek', {
  'a hover card': ['peek-surfaces', () => hover('Plain hover card')],
  "a peek's hover card": ['peek-surfaces', () => hover('Hover card')],
  "a peek's popover": ['peek-surfaces', () => press('Popover')],
  "a peek's window": ['peek-surfaces', () => press('Window')],
  "a peek's sheet": ['peek-surfaces', () => press('Sheet')],
})
