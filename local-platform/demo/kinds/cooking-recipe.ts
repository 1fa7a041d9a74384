import { type DemoKind, listOf, NUMBER, schemaOf, TEXT } from './kind'

export const COOKING_RECIPE: DemoKind = {
  kind: 'cooking_recipe',
  label: 'Cooking recipe',
  metadata: { family: 'food', loading_component: 'document', presentation: { title_fallback: 'none' } },
  schema: schemaOf('cooking_recipe', { title: TEXT, serves: NUMBER, ingredients: listOf(TEXT), steps: listOf(TEXT) }, [
    'title',
    'ingredients',
  ]),
  sample: {
    __kind: 'cooking_recipe',
    title: 'Caldo verde',
    serves: 4,
    ingredients: ['200 g kale', '4 potatoes', '1 chouriço'],
    steps: ['Boil the potatoes.', 'Cut the kale into ribbons.', 'Add both to the broth.'],
  },
}
