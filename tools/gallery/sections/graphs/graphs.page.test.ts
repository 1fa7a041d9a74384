/*
 * Runs the shared section checks over the sections of the group `graphs`, and waits for them at
 * the top level of the module.
 */
import { checkSections } from '../../testing/check-sections'

await checkSections(({ group }) => group === 'graphs')
