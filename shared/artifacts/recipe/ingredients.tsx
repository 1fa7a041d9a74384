/*
 * Draws the ingredients with a meter, a control for the servings and a row to tick for each one
 * shown. Ticks and servings come in as props, and a press only reports the wanted value through
 * `onTick` or `onServings`, so nothing changes on screen until the parent passes new props. The
 * amounts are scaled while drawing; the ingredients themselves stay as written.
 */
import { cn } from '@quendal/design-system/cn'
import { IconButton } from '@quendal/design-system/icon-button'
import { FreeTile } from '@quendal/design-system/tile'
import { CircleCheckGlyph, CircleGlyph, MinusGlyph, PlusGlyph, StarGlyph } from '@quendal/icons/glyphs'
import { useFirstOfMany } from '../guide/first-of-many'
import { GuideHeading } from '../guide/frame'
import { Meter } from '../guide/meter'
import { percentOf } from '../guide/ticks'
import { scaleAmount } from './amounts'
import { LEAST_SERVINGS, MOST_SERVINGS, type RecipeIngredient } from './recipe-data'

interface IngredientsProps {
  ingredients: readonly RecipeIngredient[]
  /** The places of the ingredients that the person has. */
  checked: readonly number[]
  /**
   * Counted by the caller and shown as given; it isn't worked out from `checked` here.
   */
  gathered: number
  /**
   * A factor for the written amounts, not a number of people: at 1.5 the control reads "1.5x" and
   * "200 g" becomes "300 g".
   */
  servings: number
  /**
   * `isTicked` is the state wanted after the press, not the present one.
   */
  onTick(place: number, isTicked: boolean): void
  onServings(servings: number): void
}

/**
 * Halves are exact in floating point, so repeated steps don't drift. The clamps at the buttons
 * keep a value that lies less than a step from a limit from going past it.
 */
const SERVINGS_STEP = 0.5

export function Ingredients({ ingredients, checked, gathered, servings, onTick, onServings }: IngredientsProps) {
  // A place in `first` is also used as a place in `ingredients` and `checked`. So `first` must be
  // the unbroken start of the list, or ticks and group names would land on other rows.
  const [first, more] = useFirstOfMany(ingredients)
  return (
    <div className="flex min-w-0 flex-col gap-2">
      <GuideHeading icon={<StarGlyph />}>Ingredients</GuideHeading>
      <Meter label="Gathered" value={percentOf(gathered, ingredients.length)}>
        {`${gathered}/${ingredients.length}`}
      </Meter>
      <div className="sticky top-0 z-1 flex items-center gap-1 bg-background py-1 text-callout">
        <span className="flex-1">Servings</span>
        <IconButton
          icon={MinusGlyph}
          tooltip="Decrease servings"
          disabled={servings <= LEAST_SERVINGS}
          onClick={() => onServings(Math.max(LEAST_SERVINGS, servings - SERVINGS_STEP))}
        />
        <output className="min-w-9 text-center font-semibold tabular-nums">{`${servings}x`}</output>
        <IconButton
          icon={PlusGlyph}
          tooltip="Increase servings"
          disabled={servings >= MOST_SERVINGS}
          onClick={() => onServings(Math.min(MOST_SERVINGS, servings + SERVINGS_STEP))}
        />
      </div>
      <ul className="flex flex-col">
        {first.map(({ amount, item, group }, place) => {
          // Looked up by place, so two ingredients with the same words are ticked separately.
          const isTicked = checked.includes(place)
          const Mark = isTicked ? CircleCheckGlyph : CircleGlyph
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: an ingredient is known by its place alone.
            <li key={place}>
              {group && group !== ingredients[place - 1]?.group && (
                <p className="px-2 pt-2 font-semibold text-footnote">{group}</p>
              )}
              <FreeTile
                variant="quiet"
                selected={isTicked}
                selectedStyle="none"
                className="w-full"
                onClick={() => onTick(place, !isTicked)}
              >
                <span className="flex items-start gap-2 text-start text-callout">
                  <Mark
                    className={cn('mt-0.5 size-4 shrink-0', isTicked ? 'text-success-ink' : 'text-muted-foreground')}
                  />
                  <span
                    className={cn('min-w-0 [overflow-wrap:anywhere]', isTicked && 'text-muted-foreground line-through')}
                  >
                    {amount && <b className="font-semibold">{scaleAmount(amount, servings)}</b>} {item}
                  </span>
                </span>
              </FreeTile>
            </li>
          )
        })}
      </ul>
      {more}
    </div>
  )
}
