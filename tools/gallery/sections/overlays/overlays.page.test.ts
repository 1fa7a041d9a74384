/*
 * Runs the gallery's checks on the overlays group, with one step to open each case. The tooltip is
 * the one that needs hovering instead of a press.
 */
import { checkSections, hover, press } from '../../testing/check-sections'

await checkSections(({ group }) => group === 'overlays', {
  'a floating window': ['dialogs', () => press('Window')],
  'a modal dialog': ['dialogs', () => press('Modal')],
  'a question': ['dialogs', () => press('Question')],
  'a sheet': ['dialogs', () => press('Sheet right')],
  'a drawer': ['drawers', () => press('bottom, adaptive')],
  'a bottom sheet': ['drawers', () => press('Glass')],
  'a popover': ['popovers', () => press('Side bottom')],
  'a tooltip': ['tips', () => hover('Reading')],
})
