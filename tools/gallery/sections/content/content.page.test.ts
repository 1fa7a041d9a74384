/*
 * Checks the sections in the content group, plus two named states reached by pressing a control.
 */
import { checkSections, press } from '../../testing/check-sections'

await checkSections(({ group }) => group === 'content', {
  "an organization's chip": ['organization-chips', () => press('Owner: Northwind Traders. Change')],
  'a suggestion': ['suggestions', () => press('1 suggestion')],
})
