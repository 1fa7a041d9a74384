import { CircleCheckGlyph, ClockGlyph, FlameGlyph, UtensilsCrossedGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'
import { type CookingRecipe, withoutLabelWords } from './recipe-data'

interface QuickStat {
  readonly key: 'totalTime' | 'prepTime' | 'cookTime' | 'progress'
  readonly label: string
  readonly icon: ReactNode
  /** Words that are cut from the value, since the label says them already. */
  readonly words: readonly string[]
}

const RECIPE_QUICK_STATS: readonly QuickStat[] = [
  { key: 'totalTime', label: 'Total', icon: <ClockGlyph />, words: ['total', 'in total'] },
  { key: 'prepTime', label: 'Prep', icon: <UtensilsCrossedGlyph />, words: ['prep', 'preparation', 'prep time'] },
  { key: 'cookTime', label: 'Cook', icon: <FlameGlyph />, words: ['cook', 'cooking', 'cook time', 'cooking time'] },
  { key: 'progress', label: 'Done', icon: <CircleCheckGlyph />, words: [] },
]

export const QuickStats = ({ recipe, percent }: { recipe: CookingRecipe; percent: number }) => (
  <dl className="flex flex-wrap gap-x-6 gap-y-2 text-callout">
    {RECIPE_QUICK_STATS.map(({ key, label, icon, words }) => {
      const value = key === 'progress' ? `${percent}%` : withoutLabelWords(recipe[key], words)
      if (value === '') return null
      return (
        <div key={key} className="flex items-center gap-1.5 [&_svg]:size-4 [&_svg]:text-muted-foreground">
          {icon}
          <dt className="text-muted-foreground">{label}</dt>
          <dd className="font-semibold tabular-nums">{value}</dd>
        </div>
      )
    })}
  </dl>
)
