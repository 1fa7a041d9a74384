// The compared items: a table where there is room, and cards where there isn't.
import { ControlBadge } from '@quendal/design-system/badge'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Select } from '@quendal/design-system/control-select'
import { ArrowDownGlyph, ArrowUpDownGlyph, ArrowUpGlyph } from '@quendal/icons/glyphs'
import type { ComparisonCriterion, ComparisonData } from './comparison-data'
import { PlaceMark, placeAt, scoreTone } from './places'
import { type ItemScores, type ItemSort, nextSort, type TopThree } from './ranking'
import { ValueFace } from './value-face'

interface ItemsProps {
  comparison: ComparisonData
  /** The criteria that aren't hidden. */
  criteria: readonly ComparisonCriterion[]
  /** The places of the items, in the order in which they are shown. */
  order: readonly number[]
  scores: ItemScores
  top: TopThree
  showScores: boolean
  sort: ItemSort
  onSort(sort: ItemSort): void
}

const TINTED = 'bg-linear-to-r from-(--tint) to-(--tint)'
/** A stroke makes the words heavier without making them wider. */
const HEAVIER_WITH_ROW = 'group-hover:[-webkit-text-stroke:0.3px]'

function SortHeader({
  sortKey,
  name,
  sort,
  onSort,
}: { sortKey: string; name: string } & Pick<ItemsProps, 'sort' | 'onSort'>) {
  const direction = sort.sortBy === sortKey ? sort.sortDirection : null
  const Mark = direction === 'asc' ? ArrowUpGlyph : direction === 'desc' ? ArrowDownGlyph : ArrowUpDownGlyph
  const isFirst = sortKey === 'name'
  return (
    <th
      scope="col"
      aria-sort={direction === null ? 'none' : direction === 'asc' ? 'ascending' : 'descending'}
      className={cn('px-1 py-1 font-medium', isFirst ? 'sticky start-0 z-1 bg-background text-start' : 'text-center')}
    >
      <Button variant="quiet" iconEnd={<Mark />} onClick={() => onSort(nextSort(sort, sortKey))}>
        {name}
      </Button>
    </th>
  )
}

export function ItemTable({ comparison, criteria, order, scores, top, showScores, sort, onSort }: ItemsProps) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it.
    <section className="overflow-x-auto" aria-label={comparison.title} tabIndex={0}>
      <table className="w-full border-separate border-spacing-0 text-callout">
        <thead>
          <tr>
            <SortHeader sortKey="name" name="Item" {...{ sort, onSort }} />
            {showScores && <SortHeader sortKey="score" name="Score" {...{ sort, onSort }} />}
            {criteria.map(({ name }, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two criteria may have one name, and none keeps a state.
              <SortHeader key={column} sortKey={name} name={name} {...{ sort, onSort }} />
            ))}
          </tr>
        </thead>
        <tbody>
          {order.map((item) => {
            const name = comparison.items[item] ?? ''
            return (
              <tr
                key={item}
                data-place={placeAt(top, item)?.key}
                className={cn(
                  'group [--tint:transparent]',
                  placeAt(top, item)?.tint,
                  'hover:[--tint:hsl(var(--orvek-chip-emerald)/0.14)]',
                )}
              >
                <th
                  scope="row"
                  className={cn('sticky start-0 z-1 max-w-60 bg-background px-3 py-2 text-start font-medium', TINTED)}
                >
                  <span className="flex items-center gap-2">
                    <PlaceMark top={top} item={item} />
                    <span
                      className={cn('line-clamp-2', top.winner === item && 'font-semibold dark:text-gold')}
                      title={name}
                    >
                      {name}
                    </span>
                  </span>
                </th>
                {showScores && (
                  <td className={cn('px-3 py-2 text-center', TINTED)}>
                    <ScoreBadge score={scores[name]} />
                  </td>
                )}
                {criteria.map((criterion, column) => (
                  <td
                    // biome-ignore lint/suspicious/noArrayIndexKey: the cells stand under their headers.
                    key={column}
                    className={cn('px-3 py-2 text-center', HEAVIER_WITH_ROW, TINTED)}
                  >
                    <ValueFace {...{ criterion, item }} />
                  </td>
                ))}
              </tr>
            )
          })}
        </tbody>
      </table>
    </section>
  )
}

const ScoreBadge = ({ score = 0 }: { score?: number }) => (
  <ControlBadge tone={scoreTone(score)} tabular>
    {`${score}%`}
  </ControlBadge>
)

interface SortChoice extends ItemSort {
  readonly value: string
  readonly label: string
}

const ORIGINAL_ORDER: SortChoice = { value: 'original', label: 'Original order', sortBy: null, sortDirection: null }

function sortChoices(criteria: readonly ComparisonCriterion[]): SortChoice[] {
  return [
    ORIGINAL_ORDER,
    { value: 'name-up', label: 'Item A–Z', sortBy: 'name', sortDirection: 'asc' },
    { value: 'name-down', label: 'Item Z–A', sortBy: 'name', sortDirection: 'desc' },
    { value: 'score-down', label: 'Score, high first', sortBy: 'score', sortDirection: 'desc' },
    ...criteria.flatMap(({ name }, place): SortChoice[] => [
      { value: `${place}-up`, label: `${name}, ascending`, sortBy: name, sortDirection: 'asc' },
      { value: `${place}-down`, label: `${name}, descending`, sortBy: name, sortDirection: 'desc' },
    ]),
  ]
}

export function ItemCards({ comparison, criteria, order, scores, top, showScores, sort, onSort }: ItemsProps) {
  const choices = sortChoices(criteria)
  const { sortBy, sortDirection } = sort
  const chosen = sortBy
    ? choices.find((choice) => choice.sortBy === sortBy && choice.sortDirection === (sortDirection ?? 'asc'))
    : ORIGINAL_ORDER
  return (
    <>
      <div className="flex flex-wrap items-center gap-2 text-footnote text-muted-foreground">
        Sort
        <Select
          aria-label="Sort"
          value={chosen?.value ?? null}
          options={choices}
          onValueChange={(value) => onSort(choices.find((choice) => choice.value === value) ?? ORIGINAL_ORDER)}
        />
      </div>
      <ul className="flex flex-col gap-2">
        {order.map((item) => {
          const name = comparison.items[item] ?? ''
          return (
            <li
              key={item}
              data-place={placeAt(top, item)?.key}
              className={cn(
                'flex flex-col gap-2 rounded-lg p-3 [--tint:hsl(var(--muted))]',
                placeAt(top, item)?.tint,
                TINTED,
              )}
            >
              <div className="flex items-center gap-2 font-medium">
                <PlaceMark top={top} item={item} />
                <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">{name}</span>
                {showScores && <ScoreBadge score={scores[name]} />}
              </div>
              <dl className="flex flex-col gap-1 text-callout">
                {criteria.map((criterion, place) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: two criteria may have one name.
                  <div key={place} className="flex flex-wrap gap-x-4">
                    <dt className="text-muted-foreground">{criterion.name}</dt>
                    <dd className="ms-auto text-end">
                      <ValueFace {...{ criterion, item }} />
                    </dd>
                  </div>
                ))}
              </dl>
            </li>
          )
        })}
      </ul>
    </>
  )
}
