/*
 * Writes a recipe as one Markdown text, from the title through ingredients and numbered steps to
 * the tips. `recipeInWords` gives undefined when `readRecipe` finds no recipe; otherwise it builds
 * lines for times, ingredients and steps, and joins them with the remaining texts.
 */
import { heading, inOneLine, listOf, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { readRecipe } from './recipe-data'

const RECIPE_TIMES = { totalTime: 'Total', prepTime: 'Prep', cookTime: 'Cook' } as const

export function recipeInWords(value: Fields): string | undefined {
  const recipe = readRecipe(value)
  if (!recipe) return undefined
  const { title, description, yields, ingredients, instructions, notes, more } = recipe
  // A missing time stays in the list as an empty value until `filter(Boolean)` drops it.
  const times = Object.entries(RECIPE_TIMES).map(([key, label]) => {
    const time = recipe[key as keyof typeof RECIPE_TIMES]
    return time && `${label}: ${time}`
  })
  const needed = ingredients.map(({ amount, item, group = '' }, place) => {
    // A group is named only where it changes. At place 0 there is no ingredient before, so a first
    // group gets its name too.
    const isFirst = group !== '' && group !== ingredients[place - 1]?.group
    return `${isFirst ? `\n**${group}**\n\n` : ''}- ${inOneLine([amount, item].filter(Boolean).join(' '))}`
  })
  const steps = instructions.map(({ action, description: how, time }, place) => {
    const said = action && how ? `**${action}** – ${how}` : action || how
    return `${place + 1}. ${inOneLine(said)}${time && ` (${time})`}`
  })
  return paragraphs([
    heading(1, title),
    description,
    [yields, ...times].filter(Boolean).join(' · '),
    needed.length > 0 ? `${heading(2, 'Ingredients')}\n\n${needed.join('\n').trim()}` : '',
    steps.length > 0 ? `${heading(2, 'Instructions')}\n\n${steps.join('\n')}` : '',
    notes && `${heading(2, 'Tips')}\n\n${listOf(notes.split('\n'))}`,
    more.replaceAll('\n', '  \n'),
  ])
}
