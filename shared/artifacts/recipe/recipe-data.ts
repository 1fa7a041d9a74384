import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { percentOf } from '../guide/ticks'
import { rowsOf } from '../guide/values'
import { shownText } from '../shown-text'

export interface RecipeIngredient {
  readonly amount: string
  readonly item: string
}

export interface RecipeStep {
  readonly action: string
  readonly description: string
  readonly time: string
}

/** Fields that the recipe lacks are empty texts. */
export interface CookingRecipe {
  readonly title: string
  readonly yields: string
  readonly totalTime: string
  readonly prepTime: string
  readonly cookTime: string
  readonly ingredients: readonly RecipeIngredient[]
  readonly instructions: readonly RecipeStep[]
  readonly notes: string
}

/** Nothing for a value with neither ingredients nor steps. */
export function readRecipe(value: unknown): CookingRecipe | undefined {
  if (!isRecord(value) || !(Array.isArray(value.ingredients) || Array.isArray(value.instructions))) return undefined
  return {
    title: shownText(value.title),
    yields: shownText(value.yields),
    totalTime: shownText(value.totalTime),
    prepTime: shownText(value.prepTime),
    cookTime: shownText(value.cookTime),
    ingredients: rowsOf(value.ingredients, 'item').map(({ amount, item }) => ({
      amount: shownText(amount),
      item: shownText(item),
    })),
    instructions: rowsOf(value.instructions, 'action').map(({ action, description, time }) => ({
      action: shownText(action),
      description: shownText(description),
      time: shownText(time),
    })),
    notes: shownText(value.notes),
  }
}

export const LEAST_SERVINGS = 0.5
export const MOST_SERVINGS = 5

export interface RecipeState {
  /** Ticks belong to places, counted from 0. */
  readonly checkedIngredients: readonly number[]
  readonly completedSteps: readonly number[]
  readonly servingMultiplier: number
}

const placesOf = (value: unknown): number[] => (Array.isArray(value) ? value.filter(Number.isInteger) : [])

export const readRecipeState = (stored: Readonly<Record<string, unknown>>): RecipeState => ({
  checkedIngredients: placesOf(stored.checkedIngredients),
  completedSteps: placesOf(stored.completedSteps),
  servingMultiplier: isFiniteNumber(stored.servingMultiplier)
    ? Math.min(MOST_SERVINGS, Math.max(LEAST_SERVINGS, stored.servingMultiplier))
    : 1,
})

/** How much is done. Ticks of rows that the recipe has no more don't count. */
export function recipeProgress({ ingredients, instructions }: CookingRecipe, state: RecipeState) {
  const gathered = ingredients.filter((_, place) => state.checkedIngredients.includes(place)).length
  const completed = instructions.filter((_, place) => state.completedSteps.includes(place)).length
  return {
    gathered,
    completed,
    percent: percentOf(gathered + completed, ingredients.length + instructions.length),
  }
}

/** The title of a step, and what follows it while the step isn't done. */
export function stepTexts({ action, description }: RecipeStep): { heading: string; detail: string } {
  const [title, text] = [action, description].map((part) => part.trim().toLowerCase()) as [string, string]
  if (text.startsWith(title) && text !== '') return { heading: description, detail: '' }
  return { heading: action, detail: description }
}

/** The value without the words that its label says already, such as those of "Prep time: 15 min". */
export function withoutLabelWords(value: string, words: readonly string[]): string {
  return words
    .toSorted((one, other) => other.length - one.length)
    .reduce(
      (text, word) =>
        text
          .replace(new RegExp(`(?:^|\\s+)${word}:?$`, 'i'), '')
          .replace(new RegExp(`^${word}\\s*:`, 'i'), '')
          .trim(),
      value.trim(),
    )
}

interface ShoppingTask {
  readonly id: string
  readonly title: string
  readonly type: 'section' | 'task'
  readonly checked?: boolean
  readonly children: readonly ShoppingTask[]
}

/** What is still to be bought, as tasks. */
export function buildShoppingList(
  title: string,
  ingredients: readonly RecipeIngredient[],
  checked: readonly number[],
): ShoppingTask[] {
  const tasks = ingredients.flatMap(({ amount, item }, place): ShoppingTask[] => {
    const text = [amount.trim(), item.trim()].filter(Boolean).join(' ')
    if (text === '' || checked.includes(place)) return []
    return [{ id: `ingredient-${place}`, title: text, type: 'task', checked: false, children: [] }]
  })
  if (tasks.length === 0) return []
  const name = title ? `Shopping list: ${title}` : 'Shopping list'
  return [{ id: 'shopping-list', title: name, type: 'section', children: tasks }]
}
