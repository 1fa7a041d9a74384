import { cn } from '@quendal/design-system/cn'
import { CheckGlyph, DollarSignGlyph, StarGlyph, XGlyph } from '@quendal/icons/glyphs'
import { bestRating, type ComparisonCriterion } from './comparison-data'
import { amountOfMoney, isPriceLevel } from './cost'

const STARS = [1, 2, 3, 4, 5]
const LEVELS = [1, 2, 3]

/** An item's value, as its type is best seen. */
export function ValueFace({ criterion, item }: { criterion: ComparisonCriterion; item: number }) {
  const { name, type, values } = criterion
  const value = values[item] ?? ''
  if (type === 'rating' && typeof value === 'number') {
    const best = bestRating(criterion)
    if (best > STARS.length) return <span className="tabular-nums">{`${value}/${best}`}</span>
    return (
      <span className="inline-flex items-center gap-1.5 tabular-nums">
        <span className="inline-flex" aria-hidden>
          {STARS.map((star) => (
            <StarGlyph
              key={star}
              className={cn('size-3.5', star <= value ? 'fill-current text-gold' : 'text-border')}
            />
          ))}
        </span>
        {value}
      </span>
    )
  }
  if (type === 'cost' && isPriceLevel(value)) {
    return (
      <span className="inline-flex">
        <span className="sr-only">{value}</span>
        {LEVELS.map((level) => (
          <DollarSignGlyph key={level} className={cn('size-3.5', level <= String(value).length ? '' : 'text-border')} />
        ))}
      </span>
    )
  }
  if (type === 'cost' && typeof value === 'number') {
    return <span className="tabular-nums">{amountOfMoney(value, name)}</span>
  }
  if (type === 'boolean' && typeof value === 'boolean') {
    const Mark = value ? CheckGlyph : XGlyph
    return (
      <span className={cn('relative', value ? 'text-success-ink' : 'text-muted-foreground')}>
        {/* A mark alone would be missing where the answer is selected and copied. */}
        <span className="sr-only">{value ? 'Yes' : 'No'}</span>
        <Mark className="inline size-4" />
      </span>
    )
  }
  return <span className="[overflow-wrap:anywhere]">{String(value)}</span>
}
