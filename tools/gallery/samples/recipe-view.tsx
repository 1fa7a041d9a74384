/*
 * Draws a recipe's title and ingredients from a value of unknown shape, and leaves the list empty
 * unless the ingredients are an array.
 */
import type { KindView } from '@quendal/content-ir/registry'
import { Card } from '@quendal/design-system/card'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import type { ComponentProps } from 'react'

/** A view as an embedding registers it for a kind. */
export function RecipeView({ value }: ComponentProps<KindView>) {
  // Each ingredient's text is also its React key, so the texts should differ.
  const ingredients = fieldOf(value, 'ingredients')
  return (
    <Card padding="md" gap="sm" className="w-full max-w-md">
      <h4 className="text-headline">{textFieldOf(value, 'title')}</h4>
      <ul className="list-inside list-disc">
        {Array.isArray(ingredients) && ingredients.map((line) => <li key={String(line)}>{String(line)}</li>)}
      </ul>
    </Card>
  )
}
