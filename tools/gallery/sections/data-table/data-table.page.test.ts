/*
 * Runs the section checks for the data-table group, with six more named states that are reached by
 * pressing controls.
 */
import { checkSections, press } from '../../testing/check-sections'

// The pressed names contain column headers such as “Status”, so renaming a header in ORDER_COLUMNS
// means changing its entry here too.
await checkSections(({ group }) => group === 'data-table', {
  'a menu of choices': ['table-filters', () => press('Sort or filter Status')],
  'a menu of numbers': ['table-filters', () => press('Sort or filter Total')],
  'a menu of dates': ['table-filters', () => press('Sort or filter Placed')],
  'a menu of texts': ['table-filters', () => press('Sort or filter Order')],
  'advanced filters': ['table-filters', () => press('Advanced filters'), () => press('Add layer')],
  'the groups of rows': ['table-drill', () => press('Group rows: No groups')],
})
