/*
 * Checks the sections of the print group, pressing into two of them first: one opens the letter's
 * options, the other the report's view.
 */
import { expect } from 'vitest'
import { page } from 'vitest/browser'
import { checkSections, press } from '../../testing/check-sections'

await checkSections(({ group }) => group === 'print', {
  'print options': ['print-options', () => press('Print a letter')],
  'the print view': [
    'print-pages',
    async () => {
      await press('Print the report')
      await expect.element(page.getByRole('button', { name: 'Print / Save as PDF' })).toBeVisible()
    },
  ],
})
