/*
 * Runs the section checks for one group, code-runtime.
 */
import { checkSections, press } from '../../testing/check-sections'

await checkSections(({ group }) => group === 'code-runtime', {
  "a site's account menu": ['stored-pages', () => press('Your account')],
})
