import { checkSections, hover, press } from '../../testing/check-sections'

await checkSections(({ group }) => group === 'forms', {
  'a select with a search': ['choices', () => press('With a search')],
  "a writing field's menu": ['writing-fields', () => hover('Expand Expands'), () => press('More options for Expands')],
  "a writing field's large dialog": ['writing-fields', () => press('Expand Expands')],
})
