/*
 * Runs the shared section checks over the forms group and adds the states that appear only after a
 * press, a key or a hover.
 */
import { named } from '@quendal/design-system/layers/testing/hands'
import { userEvent } from 'vitest/browser'
import { checkSections, hover, press } from '../../testing/check-sections'

/**
 * The click puts the focus in the field before the keys are sent. `{Alt>}` holds Alt during the
 * arrow and `{/Alt}` lets it go, so it does not stay down for later steps.
 */
async function openByKey(field: string): Promise<void> {
  await named('textbox', field).click()
  await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}')
}

// Each entry names a state, its section and the steps that lead to it, such as the "Due" label in
// `dates`. Renaming a label there breaks its step here.
await checkSections(({ group }) => group === 'forms', {
  'a select with a search': ['choices', () => press('With a search')],
  'a searched list of options': ['colors-and-ratios', () => press('Font')],
  'a list that can be extended': ['pickers', () => press('With actions')],
  'an icon list': ['colors-and-ratios', () => press('Searched icon list')],
  'a help with its buttons': ['whole-forms', () => press('About prices')],
  'a calendar': ['dates', () => openByKey('Due')],
  'a list of times': ['dates', () => openByKey('Alarm')],
  'a toolbar at a place': ['colors-and-ratios', () => press('Show a toolbar here')],
  "a writing field's menu": ['writing-fields', () => hover('Expand Expands'), () => press('More options for Expands')],
  "a writing field's large dialog": ['writing-fields', () => press('Expand Expands')],
})
