/*
 * Runs `checkSections` on the `status` group, with `Buttons` pressed in `notices`.
 */
import { checkSections, press } from '../../testing/check-sections'

await checkSections(({ group }) => group === 'status', { 'a notice': ['notices', () => press('Buttons')] })
